// Lists the pages of the table that have no file yet. The list in pages-to-come.txt only shrinks: `--write` takes out what is built.
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import process from 'node:process'

const LIST = 'src/pages/pages-to-come.txt'
const table = [...readFileSync('src/config/pages.ts', 'utf8').matchAll(/^ {2}'([^']+)': \[/gm)].map((row) => row[1])
const open = table.filter((route) => !existsSync(`src/${route}.vue`))
const listed = existsSync(LIST) ? readFileSync(LIST, 'utf8').split('\n').filter(Boolean) : open
const lost = open.filter((route) => !listed.includes(route))
const built = listed.filter((route) => !open.includes(route))

for (const route of lost) console.log(`has lost its file: ${route}`)
if (process.argv.includes('--write') && !lost.length) writeFileSync(LIST, open.join('\n') + '\n')
else if (built.length) console.log(`built, but still listed (npm run pages -- --write): ${built.join(', ')}`)
if (process.argv.includes('--list')) console.log(open.join('\n'))
console.log(`${table.length - open.length} of ${table.length} pages are built`)
process.exitCode = lost.length || (built.length && !process.argv.includes('--write')) ? 1 : 0
