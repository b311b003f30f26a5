import { existsSync, readFileSync, statSync } from 'node:fs'
import { dirname, join, resolve } from 'node:path'

/** The app itself, which imports the pages that stand on the screen before anybody has signed in. */
const WAY_IN = 'src/main.ts'

const ENDINGS = ['', '.ts', '.vue', '/index.ts']
const find = (path: string) =>
  ENDINGS.map((ending) => path + ending).find((file) => existsSync(file) && statSync(file).isFile())

const AT_ONCE = /^(?:import|export)(?! type)[^'"]*['"](@?[./][^'"]+)['"]/gms
const AT_ONCE_OR_LATER = /(?:^(?:import|export)(?! type)[^'"]*|import\()['"](@?[./][^'"]+)['"]/gms

/** The files behind the app's first page, with their sources: the way in, and all that it imports. */
function firstFiles(imported: RegExp): ReadonlyMap<string, string> {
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
  read(WAY_IN)
  return known
}
export const firstSources = () => [...firstFiles(AT_ONCE_OR_LATER).values()].join('\n')

/** what stands for the phone in a browser; its packages fetch it later, a few hundred bytes each */
const PHONE = /@capacitor\/(app|device|haptics|network)\/dist\/esm\/web\.js$/

/** Tells the files that the first page needs at once by their full names. */
export function isFirst(): (id: string) => boolean {
  const first = new Set([...firstFiles(AT_ONCE).keys()].map((file) => resolve(file)))
  return (id) => first.has(id.split('?')[0]!) || PHONE.test(id)
}
