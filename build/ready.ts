import type { Plugin } from 'vite'

/**
 * Marks a file whose functions nearly all run at once: browsers that know the mark make them ready while the file still
 * arrives, beside the page's own thread, instead of one by one when they are called.
 */
export const readyAhead = (...names: string[]): Plugin => ({
  name: 'ready-ahead',
  generateBundle: {
    order: 'post', // the mark counts in the first line only
    handler(_, files) {
      for (const file of Object.values(files))
        if (file.type === 'chunk' && names.includes(file.name)) file.code = `//# allFunctionsCalledOnLoad\n${file.code}`
    },
  },
})
