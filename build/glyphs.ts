import { readFileSync, readdirSync } from 'node:fs'
import { createRequire } from 'node:module'
import { join } from 'node:path'
import type { Plugin } from 'vite'
import table from './glyphs.json'

interface Drawn {
  icon?: string
  body?: string
}
const glyphs = table.glyphs as Record<string, Drawn>

/** names that pages make of a command and its value */
const MADE = /(runMode|fan7SpeedSetting|swing\w+|lock|onOff)-?\d+$/

function sources(folder: string): string {
  return readdirSync(folder, { withFileTypes: true, recursive: true })
    .filter((file) => file.isFile() && /\.(vue|ts)$/.test(file.name) && !file.name.endsWith('.test.ts'))
    .map((file) => readFileSync(join(file.parentPath, file.name), 'utf8'))
    .join('\n')
}

function sprite(all: boolean): string {
  const set = createRequire(import.meta.url)('@iconify-json/tabler/icons.json') as {
    icons: Record<string, { body: string }>
    aliases: Record<string, { parent: string }>
  }
  const drawing = ({ icon = '', body }: Drawn) =>
    body ?? (set.icons[icon] ?? set.icons[set.aliases[icon]?.parent ?? ''])?.body ?? ''
  const source = sources('src')
  const told = Object.keys(glyphs).filter(
    (name) => all || MADE.test(name) || new RegExp(`${name}(?![\\w-])`).test(source),
  )
  // "ti-search" is the set's own "search"
  const plain = [...new Set(source.match(/\bti-[a-z][a-z\d-]*\b/g))]
  for (const name of plain) if (!drawing({ icon: name.slice(3) })) throw new Error(`no glyph "${name}"`)
  const symbols = [...told, ...plain].map(
    (name) => `<symbol id="${name}" viewBox="0 0 24 24">${drawing(glyphs[name] ?? { icon: name.slice(3) })}</symbol>`,
  )
  return `<svg xmlns="http://www.w3.org/2000/svg" style="display:none">${symbols.join('')}</svg>`
}

/** Puts the glyphs that the sources name into the page, as one sprite; while developing, all of them. */
export function glyphSprite(): Plugin {
  let serving = false
  return {
    name: 'glyph-sprite',
    configResolved: (config) => void (serving = config.command === 'serve'),
    transformIndexHtml: (html) => html.replace('<div id="app">', () => `${sprite(serving)}<div id="app">`),
  }
}
