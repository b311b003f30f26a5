// `npm start`: the app and its local cloud on this machine.
import { spawn } from 'node:child_process'
import process from 'node:process'
import { buildInto } from './build.mjs'

const market = process.env.MARKET === 'cn' ? 'cn' : 'en'
const folder = `dist/${market}`
buildInto(folder)
const cloud = spawn(process.execPath, ['--import', 'tsx', 'cloud/main.ts'], {
  stdio: 'inherit',
  env: { ...process.env, DIST: folder, BUILD_LANG: market },
})
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => cloud.kill(signal))
cloud.on('exit', (code) => process.exit(code ?? 0))
