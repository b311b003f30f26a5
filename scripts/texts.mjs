// Finds keys that the code names without a text, texts that nothing names, and where a pack differs from the English one.
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import process from 'node:process'

const read = (file) => JSON.parse(readFileSync(file, 'utf8'))
const languages = read('src/config/languages.json')
const { en, ...others } = Object.fromEntries(
  readdirSync('src/locale')
    .filter((file) => file.endsWith('.json'))
    .map((file) => [file.slice(0, -5), read(join('src/locale', file))]),
)
const source = readdirSync('src', { withFileTypes: true, recursive: true })
  .filter((file) => file.isFile() && /\.(vue|ts)$/.test(file.name) && !file.name.endsWith('.test.ts'))
  .map((file) => readFileSync(join(file.parentPath, file.name), 'utf8'))
  .join('\n')

// quoted texts with a dot in them, or given to `t` directly
const named = new Set(source.match(/(?<=['"`])[\w-]+(?:\.[^'"`\n$]+)+(?=['"`])|(?<=\bt\(')\w+(?=')/g))
// keys that are completed at run time: the text up to the first `${`
const begun = [...new Set(source.match(/(?<=`)[\w-]+\.[^`\n$]*(?=\$\{)/g))]
const used = (key) => named.has(key) || begun.some((start) => key.startsWith(start))

/** the same as in src/locale/index.ts */
const GAP = /\{(\w+)(?::([^|}]*)\|([^}]*))?\}/g
const values = (text) => (text.match(/\{\w+\}/g) ?? []).sort().join()
const isBroken = (text) => /[{}]/.test(text.replace(GAP, ''))

const problems = [
  ...Object.keys(en)
    .filter((key) => !used(key))
    .map((key) => `named by nothing: ${key}`),
  ...begun
    .filter(
      (start) => /^(page|pages|common|privacy)\./.test(start) && !Object.keys(en).some((key) => key.startsWith(start)),
    )
    .map((start) => `no text begins with: ${start}`),
  ...Object.entries({ en, ...others }).flatMap(([code, pack]) => [
    ...(languages[code]?.name ? [] : [`${code} has no name in src/config/languages.json`]),
    ...Object.keys(en)
      .filter((key) => !pack[key])
      .map((key) => `${code} has no text: ${key}`),
    ...Object.keys(pack)
      .filter((key) => !(key in en))
      .map((key) => `en has no text: ${key}`),
    ...Object.keys(pack)
      .filter((key) => isBroken(pack[key]) || (key in en && values(pack[key]) !== values(en[key])))
      .map((key) => `${code} has other gaps than en, or broken ones: ${key}`),
  ]),
]
for (const problem of problems) console.log(problem)
console.log(`${Object.keys(en).length} texts in each of ${Object.keys(others).length + 1} languages`)
process.exitCode = problems.length ? 1 : 0
