import { existsSync, readFileSync, statSync } from 'node:fs'
import { dirname, join, resolve } from 'node:path'

/** The entry of the app. It imports the pages that are needed before anybody has signed in. */
const ENTRY = 'src/main.ts'
/** The home that most people see next. Other homes share nearly all of its code. */
export const HOME = 'src/pages/zef/index.vue'

const ENDINGS = ['', '.ts', '.vue', '/index.ts']
const find = (path: string) =>
  ENDINGS.map((ending) => path + ending).find((file) => existsSync(file) && statSync(file).isFile())

// no bracket before the file's name: `const later = () => import('./other')` loads it later
const AT_ONCE = /^(?:import|export)(?! type)[^'"()]*['"](@?[./][^'"]+)['"]/gms
// what `withTexts` loads brings its own texts
const AT_ONCE_OR_LATER =
  /(?:^(?:import|export)(?! type)[^'"()]*|(?<!withTexts\(\(\) => )import\()['"](@?[./][^'"]+)['"]/gms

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
export const firstSources = () => [...filesOf(ENTRY, AT_ONCE_OR_LATER).values()].join('\n')
export const homeSources = () => [...filesOf(HOME, AT_ONCE).values()].join('\n')

/** what the phone's plugins do in a browser: a few hundred bytes each, which they would load one by one */
const PHONE = /@capacitor\/(app|device|haptics|network)\/dist\/esm\/web\.js$/

function among(start: string, others?: RegExp): (id: string) => boolean {
  const files = new Set([...filesOf(start, AT_ONCE).keys()].map((file) => resolve(file)))
  return (id) => files.has(id.split('?')[0]!) || !!others?.test(id)
}
/** Both test for the bundler whether the first page, or the home, needs a module at once. */
export const isFirst = () => among(ENTRY, PHONE)
export const isHome = () => among(HOME, /src\/rest\.ts$/)
