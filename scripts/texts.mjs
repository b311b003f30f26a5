// Finds keys that the code names without a text, texts that nothing names, and differences between the two full packs.
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import process from 'node:process'

const pack = (code) => JSON.parse(readFileSync(`src/locale/${code}.json`, 'utf8'))
const en = pack('en')
const zh = pack('zh-Hans')
const source = readdirSync('src', { withFileTypes: true, recursive: true })
  .filter((file) => file.isFile() && /\.(vue|ts)$/.test(file.name) && !file.name.endsWith('.test.ts'))
  .map((file) => readFileSync(join(file.parentPath, file.name), 'utf8'))
  .join('\n')

// a key has a dot in it or is given to `t` at once
const named = new Set(source.match(/(?<=['"`])[\w-]+(?:\.[^'"`\n$]+)+(?=['"`])|(?<=\bt\(')\w+(?=')/g))
// keys that are completed at run time: the text up to the first `${`
const begun = [...new Set(source.match(/(?<=`)[\w-]+\.[^`\n$]*(?=\$\{)/g))]
const used = (key) => named.has(key) || begun.some((start) => key.startsWith(start))

const problems = [
  ...Object.keys(en)
    .filter((key) => !(key in zh))
    .map((key) => `no Chinese text: ${key}`),
  ...Object.keys(zh)
    .filter((key) => !(key in en))
    .map((key) => `no English text: ${key}`),
  ...Object.keys(en)
    .filter((key) => !used(key))
    .map((key) => `named by nothing: ${key}`),
  ...begun
    .filter(
      (start) => /^(page|pages|common|privacy)\./.test(start) && !Object.keys(en).some((key) => key.startsWith(start)),
    )
    .map((start) => `no text begins with: ${start}`),
  ...Object.keys(en)
    .filter(
      (key) => key in zh && String(en[key].match(/\{\w+\}/g)?.sort()) !== String(zh[key].match(/\{\w+\}/g)?.sort()),
    )
    .map((key) => `different placeholders: ${key}`),
]
for (const problem of problems) console.log(problem)
console.log(`${Object.keys(en).length} texts in each language`)
process.exitCode = problems.length ? 1 : 0
