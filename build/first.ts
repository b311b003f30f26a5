import { existsSync, readFileSync, statSync } from 'node:fs'
import { dirname, join, resolve } from 'node:path'

/** The app itself, which imports the pages that stand on the screen before anybody has signed in. */
const WAY_IN = 'src/main.ts'
/** What comes next for most people. Other homes share nearly all of it. */
export const HOME = 'src/pages/zef/index.vue'

const ENDINGS = ['', '.ts', '.vue', '/index.ts']
const find = (path: string) =>
  ENDINGS.map((ending) => path + ending).find((file) => existsSync(file) && statSync(file).isFile())

// no bracket between: `export const later = () => import('./other')` asks for it later
const AT_ONCE = /^(?:import|export)(?! type)[^'"()]*['"](@?[./][^'"]+)['"]/gms
const AT_ONCE_OR_LATER = /(?:^(?:import|export)(?! type)[^'"()]*|import\()['"](@?[./][^'"]+)['"]/gms

/** The files behind a page, with their sources: the page itself, and all that it imports. */
function filesOf(start: string, imported: RegExp): ReadonlyMap<string, string> {
  const known = new Map<string, string>()
  const read = (file: string) => {
    if (known.has(file)) return
    const source = readFileSync(file, 'utf8')
    known.set(file, source)
    for (const [, name] of source.matchAll(imported)) {
      const next = find(name!.startsWith('@/') ? join('src', name!.slice(2)) : join(dirname(file), name!))
      if (next && /\.(ts|vue)$/.test(next)) read(next)
    }
  }
  read(start)
  return known
}
export const firstSources = () => [...filesOf(WAY_IN, AT_ONCE_OR_LATER).values()].join('\n')
export const homeSources = () => [...filesOf(HOME, AT_ONCE).values()].join('\n')

/** what stands for the phone in a browser; its packages fetch it later, a few hundred bytes each */
const PHONE = /@capacitor\/(app|device|haptics|network)\/dist\/esm\/web\.js$/

function among(start: string, others?: RegExp): (id: string) => boolean {
  const files = new Set([...filesOf(start, AT_ONCE).keys()].map((file) => resolve(file)))
  return (id) => files.has(id.split('?')[0]!) || !!others?.test(id)
}
/** These tell the files that the first page and the home need at once by their full names. */
export const isFirst = () => among(WAY_IN, PHONE)
export const isHome = () => among(HOME)
