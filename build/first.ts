import { existsSync, readdirSync, readFileSync, statSync } from 'node:fs'
import { dirname, join, resolve } from 'node:path'

/** What stands on the screen before anybody has signed in: the app itself, and its way in. */
const WAY_IN = ['src/main.ts', ...pages('landing'), ...pages('login')]

function pages(folder: string) {
  return readdirSync(`src/pages/${folder}`).map((file) => `src/pages/${folder}/${file}`)
}

const ENDINGS = ['', '.ts', '.vue', '/index.ts']
const find = (path: string) =>
  ENDINGS.map((ending) => path + ending).find((file) => existsSync(file) && statSync(file).isFile())

/** The files behind the app's first page, with their sources: the way in, and all that it imports, at once or later. */
function firstFiles(): ReadonlyMap<string, string> {
  const known = new Map<string, string>()
  const read = (file: string) => {
    if (known.has(file)) return
    const source = readFileSync(file, 'utf8')
    known.set(file, source)
    for (const [, name] of source.matchAll(/(?:^(?:import|export)(?! type)[^'"]*|import\()['"](@?[./][^'"]+)['"]/gms)) {
      const next = find(name!.startsWith('@/') ? join('src', name!.slice(2)) : join(dirname(file), name!))
      if (next && /\.(ts|vue)$/.test(next)) read(next)
    }
  }
  WAY_IN.forEach(read)
  return known
}
export const firstSources = () => [...firstFiles().values()].join('\n')

/** Tells the files of the first page by their full names. */
export function isFirst(): (id: string) => boolean {
  const first = new Set([...firstFiles().keys()].map((file) => resolve(file)))
  return (id) => first.has(id.split('?')[0]!)
}
