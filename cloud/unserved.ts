// Lists the endpoints that the local cloud does not serve yet. The list in unserved.txt only shrinks: `--write` takes out what is served.
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import './main'
import { unserved } from './core/serve'

const LIST = 'cloud/unserved.txt'
const open = unserved().sort()
const listed = existsSync(LIST) ? readFileSync(LIST, 'utf8').split('\n').filter(Boolean) : open
const lost = open.filter((name) => !listed.includes(name))
const served = listed.filter((name) => !open.some((one) => one === name))

for (const name of lost) console.log(`is no longer served: ${name}`)
if (process.argv.includes('--write') && !lost.length) writeFileSync(LIST, open.join('\n') + '\n')
else if (served.length) console.log(`served, but still listed (npm run endpoints -- --write): ${served.join(', ')}`)
console.log(`${open.length} endpoints are not served yet`)
process.exitCode = lost.length || (served.length && !process.argv.includes('--write')) ? 1 : 0
