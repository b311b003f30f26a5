// `npm run dev`: the app reloads as it is edited, and the local cloud starts again when its own files change.
import { spawn } from 'node:child_process'
import process from 'node:process'

const port = Number(process.env.PORT ?? 5210)
const env = {
  ...process.env,
  PORT: String(port),
  CLOUD_PORT: String(port + 2),
}
const market = process.env.MARKET === 'cn' ? 'cn' : 'en'
const parts = [
  spawn(process.execPath, ['node_modules/tsx/dist/cli.mjs', 'watch', '--clear-screen=false', 'cloud/main.ts'], {
    stdio: 'inherit',
    env: { ...env, PORT: env.CLOUD_PORT, BUILD_LANG: market, LOCAL_CONTROLS: '1' },
  }),
  spawn(process.execPath, ['node_modules/vite/bin/vite.js'], { stdio: 'inherit', env }),
]
const stop = () => parts.forEach((part) => part.kill())
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, stop)
for (const part of parts)
  part.on('exit', (code) => {
    stop()
    process.exitCode = code ?? 0
  })
