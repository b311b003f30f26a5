// Builds the app into a folder unless it holds the same build already: `node scripts/build.mjs dist/en en`.
import { createHash } from 'node:crypto'
import { existsSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { spawnSync } from 'node:child_process'
import process from 'node:process'
import './setup.mjs'

const SETTINGS =
  /^(MARKET|CLOUD_|PACK_ENV|DICT_URL|STAT_|CHAT_URL|SPEECH_API_BASE|SERVICE_URL|DEMO_URL|MAP_|PDF_VIEWER|SHORTCUT_URL|HOTLINE|MAKER_LOGO|FILING_|STORE_ID|RSA_PUBLIC_KEY|SHOW_WATER|ORIGIN)/

/** the key of the local cloud, which the first build makes */
const KEY = '.local/password-key.pem'

function mark(env) {
  const hash = createHash('sha256')
  const take = (file) => hash.update(file).update(readFileSync(file))
  for (const folder of ['src', 'build', 'public'])
    for (const file of readdirSync(folder, { withFileTypes: true, recursive: true })
      .filter((one) => one.isFile())
      .map((one) => join(one.parentPath, one.name))
      .sort())
      take(file)
  for (const file of ['index.html', 'package-lock.json', 'vite.config.ts', KEY]) if (existsSync(file)) take(file)
  for (const [name, value] of Object.entries(env).sort()) if (SETTINGS.test(name)) hash.update(`${name}=${value}`)
  return hash.digest('hex')
}

/**
 * @param {string} folder where the built app goes
 * @param {NodeJS.ProcessEnv} env what it is built for, see `build/settings.ts`
 */
export function buildInto(folder, env = process.env) {
  const note = join(folder, '.built')
  if (existsSync(note) && readFileSync(note, 'utf8') === mark(env)) return
  console.log('building the app')
  // hashed before the build: files edited during it count as changed
  const begun = existsSync(KEY) && mark(env)
  // builds into other folders may run at the same time
  const { status, stdout, stderr } = spawnSync(
    process.execPath,
    ['node_modules/vite/bin/vite.js', 'build', '--bypass-lock', '--logLevel', 'warn'],
    {
      env: { ...env, OUT_DIR: folder, NODE_ENV: 'production' },
      encoding: 'utf8',
    },
  )
  if (status !== 0) {
    console.error(stdout + stderr)
    process.exit(status ?? 1)
  }
  writeFileSync(note, begun || mark(env))
}

if (process.argv[1] === import.meta.filename) {
  const [folder, MARKET] = process.argv.slice(2)
  buildInto(folder, { ...process.env, MARKET })
}
