import { readFileSync, readdirSync } from 'node:fs'
import { createRequire } from 'node:module'
import { join } from 'node:path'
import type { Plugin } from 'vite'
import { firstSources, homeSources } from './first.ts'
import table from './glyphs.json' with { type: 'json' }

interface Drawn {
  icon?: string
  body?: string
}
const glyphs = table.glyphs as Record<string, Drawn>

/** glyphs that no source names: pages put their names together from a command and its value */
const MADE = Object.keys(glyphs).filter((name) => /(runMode|fan7SpeedSetting|swing\w+|lock|onOff)-?\d+$/.test(name))

function sources(folder: string): string {
  return readdirSync(folder, { withFileTypes: true, recursive: true })
    .filter((file) => file.isFile() && /\.(vue|ts)$/.test(file.name) && !file.name.endsWith('.test.ts'))
    .map((file) => readFileSync(join(file.parentPath, file.name), 'utf8'))
    .join('\n')
}

/** The glyphs that a source names, each as a symbol. */
function symbols(source: string, all = false): Map<string, string> {
  const set = createRequire(import.meta.url)('@iconify-json/tabler/icons.json') as {
    icons: Record<string, { body: string }>
    aliases: Record<string, { parent: string }>
  }
  const drawing = ({ icon = '', body }: Drawn) =>
    body ?? (set.icons[icon] ?? set.icons[set.aliases[icon]?.parent ?? ''])?.body ?? ''
  const told = Object.keys(glyphs).filter((name) => all || new RegExp(`${name}(?![\\w-])`).test(source))
  // "ti-search" is the set's own "search"
  const plain = [...new Set(source.match(/\bti-[a-z][a-z\d-]*\b/g))]
  for (const name of plain) if (!drawing({ icon: name.slice(3) })) throw new Error(`no glyph "${name}"`)
  return new Map(
    [...told, ...plain].map((name) => [
      name,
      `<symbol id="${name}" viewBox="0 0 24 24">${drawing(glyphs[name] ?? { icon: name.slice(3) })}</symbol>`,
    ]),
  )
}
const sprite = (found: Iterable<string>) =>
  `<svg xmlns="http://www.w3.org/2000/svg" style="display:none">${[...found].join('')}</svg>`

const REST = 'virtual:glyphs'

/**
 * Gives the app the glyphs that its sources name. Those of the first page are put into `index.html`, the others are
 * loaded as `virtual:glyphs`, in two parts: those of the home, and the rest. During development all are in the page.
 */
export function glyphSprite(): Plugin {
  let serving = false
  return {
    name: 'glyph-sprite',
    configResolved: (config) => void (serving = config.command === 'serve'),
    transformIndexHtml: (html) =>
      html.replace(
        '<div id="app">',
        () => `${sprite((serving ? symbols(sources('src'), true) : symbols(firstSources())).values())}<div id="app">`,
      ),
    resolveId: (id) => (id === REST ? id : undefined),
    load(id) {
      if (id !== REST) return undefined
      const rest = serving ? new Map<string, string>() : symbols([sources('src'), ...MADE].join(' '))
      for (const name of symbols(firstSources()).keys()) rest.delete(name)
      const home = [...symbols(homeSources())].filter(([name]) => rest.delete(name)).map(([, drawing]) => drawing)
      return `export const home = ${JSON.stringify(sprite(home))}, others = ${JSON.stringify(sprite(rest.values()))}`
    },
  }
}
