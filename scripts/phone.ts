/**
 * `npm run phone`: builds the app for phones and brings both phone projects in step with it. Words after it:
 * "android" or "ios" also starts it on the phone or simulator that is there; "local" shows what `npm start` serves here;
 * "renew" only makes both projects anew from the templates of Capacitor.
 */
import { spawnSync } from 'node:child_process'
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { homedir, tmpdir } from 'node:os'
import { join } from 'node:path'
import { createInterface } from 'node:readline/promises'
import { renewProjects, stampProjects } from '../build/phone/projects'
import { settings } from '../build/settings'
import { id } from '../src/config/manifest.json'
import { buildInto } from './build.mjs'

const words = process.argv.slice(2)
const local = words.includes('local')
const phone = words.find((word) => word === 'android' || word === 'ios')
const unknown = words.filter((word) => ![phone, 'local', 'renew'].includes(word))
if (unknown.length) stop(`"${unknown.join(' ')}" is not known here. There are android, ios, local and renew.`)
if (words.includes('renew')) {
  renewProjects()
  process.exit()
}

const capacitor = JSON.parse(
  readFileSync('node_modules/@capacitor/cli/package.json', 'utf8'),
) as typeof import('../package.json')
const major = /\d+/.exec(capacitor.engines.node)![0]
if (parseInt(process.versions.node) < Number(major))
  stop(
    `Packing the app for phones takes Node.js ${major} or newer; this is ${process.version}, which is good for all the rest.`,
  )

const port = Number(process.env.PORT ?? 5210)
if (local) process.env.ORIGIN = process.env.PHONE_URL ||= `http://localhost:${port}`
else refuseHalfAddresses()

function stop(text: string): never {
  console.error(text)
  process.exit(1)
}
function run(command: string, args: string[], env = {}) {
  const { status, error } = spawnSync(command, args, { stdio: 'inherit', env: { ...process.env, ...env } })
  if (error) stop(`${command}: ${error.message}`)
  if (status) process.exit(status)
}

/** A packed app has no cloud at its own origin: addresses that are not complete would lead nowhere. */
function refuseHalfAddresses() {
  const { LANG, ADDRESSES, ...all } = settings(process.env, '')
  const addresses: Record<string, unknown> = {
    ...(LANG === 'cn' ? { CLOUD_CN: ADDRESSES.cn } : { CLOUD_EN: ADDRESSES.en, CLOUD_EU: ADDRESSES.eu }),
    ...Object.fromEntries(Object.entries(all).filter(([name]) => /_(URL|API_BASE|VIEWER)$/.test(name))),
  }
  const missing = Object.keys(addresses).filter((name) => !/^(https:|$)/.test(String(addresses[name])))
  if (missing.length)
    stop(`Where is the cloud? A phone needs its complete address:

  ORIGIN=https://cloud.example npm run phone

Each address can have a variable of its own, as build/settings.ts tells: ${missing.join(', ')}.
The cloud that \`npm start\` runs on this machine is there for a phone on a cable or an emulator:

  npm run phone -- android local`)
  if (!process.env.RSA_PUBLIC_KEY)
    console.warn(
      'RSA_PUBLIC_KEY is not set: passwords are sealed for the local cloud of this machine, no other reads them.',
    )
}

/** The folder of Android's tools, where Android Studio puts it. */
function androidTools() {
  const { ANDROID_HOME, ANDROID_SDK_ROOT, LOCALAPPDATA = '' } = process.env
  const places = [
    join(homedir(), 'Library/Android/sdk'),
    join(homedir(), 'Android/Sdk'),
    join(LOCALAPPDATA, 'Android/Sdk'),
  ]
  return [ANDROID_HOME, ANDROID_SDK_ROOT, ...places].find((place) => place && existsSync(place))
}

/** The phone to start the app on: on a cable, or an open emulator. Undefined if there is none. */
async function connected(): Promise<string | undefined> {
  if (process.env.ANDROID_SERIAL) return process.env.ANDROID_SERIAL
  const list = ['node_modules/native-run/bin/native-run', phone!, '--list', '--json']
  const { stdout } = spawnSync(process.execPath, list, { encoding: 'utf8' })
  if (stdout.includes('device unauthorized'))
    stop('The phone asks whether it may be used from here: unlock it, allow that, and run this again.')
  const { devices } = JSON.parse(stdout || '{"devices":[]}') as { devices: { id: string; model: string }[] }
  if (devices.length < 2) return devices[0]?.id
  const shown = devices.map(({ id, model }, i) => `  ${i + 1}  ${model} (${id})`).join('\n')
  const asked = createInterface({ input: process.stdin, output: process.stdout })
  const answer = await asked.question(`There are several phones:\n${shown}\nWhich one? `)
  asked.close()
  return devices[Number(answer) - 1]?.id ?? stop(`There is no "${answer}".`)
}

/** An iPhone takes only apps that its owner's team has signed. A first build lets Xcode set that up. */
function sign(iPhone: string, team: string) {
  const signing = join(tmpdir(), 'velacor-team.xcconfig')
  writeFileSync(signing, `DEVELOPMENT_TEAM = ${team}\n`)
  process.env.XCODE_XCCONFIG_FILE = signing
  const where = ['-destination', `id=${iPhone}`, '-derivedDataPath', `ios/DerivedData/${iPhone}`]
  const may = ['-allowProvisioningUpdates', '-allowProvisioningDeviceRegistration']
  run('xcodebuild', ['-project', 'ios/App/App.xcodeproj', '-scheme', 'App', ...where, ...may])
}

if (phone === 'ios' && process.platform !== 'darwin') stop('Apps for iPhones are built on a Mac only.')
const { TEAM } = process.env
const tools = phone === 'android' ? androidTools() : undefined
if (phone === 'android')
  process.env.ANDROID_HOME =
    tools ?? stop("Android's tools are not here: install Android Studio, or set ANDROID_HOME to their folder.")

const target = tools || (phone && TEAM) ? await connected() : undefined
if (phone === 'ios' && TEAM && !target)
  stop('There is no iPhone on a cable. Without TEAM the app starts on a simulator.')

mkdirSync('dist', { recursive: true })
buildInto('dist/phone')
stampProjects()
const cap = (...args: string[]) =>
  // with `CI` the tool sends no usage statistics
  run(process.execPath, ['node_modules/@capacitor/cli/bin/capacitor', ...args], { CI: 'true' })
cap('sync')

if (phone === 'ios' && target) sign(target, TEAM!)
if (phone) cap('run', phone, '--no-sync', ...(target ? ['--target', target] : []))
if (tools && local) {
  // lets the phone reach both service centres of this machine through the cable
  const adb = (...args: string[]) =>
    run(join(tools, 'platform-tools/adb'), args, target ? { ANDROID_SERIAL: target } : {})
  for (const one of [port, port + 1]) adb('reverse', `tcp:${one}`, `tcp:${one}`)
  adb('shell', 'am', 'start', '-S', '-n', `${id}/.MainActivity`)
}
