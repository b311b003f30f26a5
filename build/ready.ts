import type { Plugin } from 'vite'
import { HOME } from './first.ts'
import { packs } from './texts.ts'

/**
 * Marks a file whose functions nearly all run at once: browsers that know the mark compile them in the background while
 * the file still arrives, instead of one by one when they are called.
 */
export const readyAhead = (...names: string[]): Plugin => ({
  name: 'ready-ahead',
  generateBundle: {
    order: 'post', // the mark only works in the first line
    handler(_, files) {
      for (const file of Object.values(files))
        if (file.type === 'chunk' && names.includes(file.name)) file.code = `//# allFunctionsCalledOnLoad\n${file.code}`
    },
  },
})

const isHomePage = (id: string) => id.endsWith(HOME)
/** Lists the files of the home in `index.html`, for each language: whoever is signed in loads them at once. */
export const homeAhead = (): Plugin => ({
  name: 'home-ahead',
  transformIndexHtml: {
    order: 'post',
    handler(html, { bundle = {} }) {
      const files = Object.values(bundle).filter((file) => file.type === 'chunk')
      const needed = (code: string) =>
        files
          .filter(({ name, moduleIds }) => ['virtual_glyphs', code].includes(name) || moduleIds.some(isHomePage))
          .map(({ fileName }) => `/${fileName}`)
      return html.replace('HOME_FILES', () =>
        JSON.stringify(Object.fromEntries(packs().map((code) => [code, needed(code)]))),
      )
    },
  },
})
