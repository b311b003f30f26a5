// `npm test`: everything that CI runs. Names after it run only those: `npm test -- unit journeys`.
import { spawn } from 'node:child_process'
import process from 'node:process'
import './setup.mjs'

/** where the journeys find the app: nobody else builds there */
const dist = `node_modules/.tmp/journeys-${process.pid}/dist`
const node = (file, ...args) => [process.execPath, [file, ...args]]
const steps = {
  types: node('node_modules/vue-tsc/bin/vue-tsc.js', '-b'),
  lint: node(
    'node_modules/eslint/bin/eslint.js',
    '--cache',
    '--cache-location',
    'node_modules/.tmp/eslint',
    '--concurrency',
    '4', // types are known to lint, which takes a minute on one processor
    '--max-warnings',
    '0',
    '.',
  ),
  layers: node('node_modules/dependency-cruiser/bin/dependency-cruise.mjs', 'src', 'cloud'),
  dead: node('node_modules/knip/bin/knip.js'),
  format: node('node_modules/oxfmt/bin/oxfmt', '--check'),
  texts: node('scripts/texts.mjs'),
  pages: node('scripts/pages.mjs'),
  app: node('scripts/build.mjs', `${dist}/en`, 'en'),
  domestic: node('scripts/build.mjs', `${dist}/cn`, 'cn'),
  unit: node('node_modules/vitest/vitest.mjs', 'run', '--exclude', 'proof/*.test.ts'),
  proof: node('node_modules/vitest/vitest.mjs', 'run', 'proof/', '--exclude', 'proof/pages/**'),
  journeys: node('node_modules/@playwright/test/cli.js', 'test'),
}
/** they look at times, so they run alone, one after the other, and their words are always shown */
const tests = ['unit', 'proof', 'journeys']
const wanted = process.argv.slice(2)
const unknown = wanted.filter((name) => !(name in steps))
if (unknown.length) {
  console.error(`no such check: ${unknown.join(', ')} (there are ${Object.keys(steps).join(', ')})`)
  process.exit(2)
}

const env = { ...process.env, JOURNEYS_DIST: dist }
delete env.PORT

function run(name) {
  const began = Date.now()
  return new Promise((resolve) => {
    const [command, args] = steps[name]
    const child = spawn(command, args, { env, stdio: ['ignore', 'pipe', 'pipe'] })
    let said = ''
    child.stdout.on('data', (text) => (said += text))
    child.stderr.on('data', (text) => (said += text))
    child.on('exit', (code) => {
      const ok = code === 0
      const loud = !ok || tests.includes(name)
      console.log(
        `${ok ? 'ok    ' : 'FAILED'} ${name} (${((Date.now() - began) / 1000).toFixed(1)} s)${loud ? `\n${said}` : ''}`,
      )
      resolve(ok)
    })
  })
}

const all = wanted.length ? wanted : Object.keys(steps)
// the checks share the processors; the tests, which look at times, come after them, one by one
const together = all.filter((name) => !tests.includes(name))
const results = await Promise.all(together.map(run))
for (const name of all.filter((name) => !together.includes(name))) results.push(await run(name))
const failed = results.filter((ok) => !ok).length
console.log(failed ? `${failed} of ${results.length} checks failed` : `all ${results.length} checks passed`)
process.exitCode = failed ? 1 : 0
