import { readdirSync, readFileSync } from 'node:fs'
import type { Plugin } from 'vite'
import { firstSources } from './first.ts'

const read = (file: string) => JSON.parse(readFileSync(file, 'utf8')) as Record<string, string>

/** The languages that have a pack of texts. */
export const packs = () => readdirSync('src/locale').flatMap((file) => /^(.+)\.json$/.exec(file)?.[1] ?? [])

/** What `index.html` shows if the app's own files do not arrive. */
const startTexts = () =>
  Object.fromEntries(
    packs().map((code) => {
      const pack = read(`src/locale/${code}.json`)
      return [code, [pack['common.noAnswer'], pack['page.task.detail.retry']]]
    }),
  )

/**
 * Splits a text pack, so that the first page waits for a few kilobytes only: `en.json?first` holds the texts of the
 * first page, `en.json?rest` all others.
 */
export function textPacks(): Plugin {
  let isFirst: ((key: string) => boolean) | undefined
  function reader() {
    // without the rows of the table of pages, which name the title of every page
    const source = firstSources().replace(/^ {2}'[\w/-]+': \[.*$/gm, '')
    // keys that are completed at run time: the text up to the first `${`
    const begun = source.match(/(?<=`)[\w-]+\.[^`\n$]*(?=\$\{)/g) ?? []
    return (key: string) => source.includes(`'${key}'`) || begun.some((start) => key.startsWith(start))
  }
  return {
    name: 'text-packs',
    enforce: 'pre',
    transformIndexHtml: (html) => html.replace('START_TEXTS', () => JSON.stringify(startTexts())),
    load(id) {
      const [, file, part] = /^(.+\.json)\?(first|rest)$/.exec(id) ?? []
      if (!file) return undefined
      this.addWatchFile(file)
      isFirst ??= reader()
      const texts = Object.entries(read(file))
      const wanted = texts.filter(([key]) => isFirst!(key) === (part === 'first'))
      return {
        code: `export default JSON.parse(${JSON.stringify(JSON.stringify(Object.fromEntries(wanted)))})`,
        map: null,
      }
    },
  }
}
