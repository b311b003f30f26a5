/*
 * Runs the app's Android build in a browser page while Node plays the phone. `switchOn` starts a
 * proxy before the cloud, builds the app for that proxy's address, serves it and plants a bridge
 * script in the page. Calls of the app then reach `hear`, which replies at once from a table or
 * leaves the reply to `download` or `carry`, and these send theirs through `answer`. `switchOn`
 * must finish before the page opens `url`, because the script runs only in documents loaded after
 * it was added; `switchOff` closes the servers.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { createServer, request, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import type { Page } from '@playwright/test'
import { prepareZXingModule, writeBarcode } from 'zxing-wasm/writer'
import { appFiles } from '../cloud/core/files'
import { buildInto } from '../scripts/build.mjs'

/**
 * What the bridge script posts, as JSON. `callbackId` has to come back in each reply, as it tells
 * the bridge which call is being answered.
 */
interface Call {
  callbackId: string
  pluginId: string
  methodName: string
  options: Record<string, unknown>
}
type Answer = (options: Record<string, unknown>) => unknown
/**
 * The options of `Http.send`; `body` is base64, and `id` is what `Http.stop` names later.
 */
type Carried = Record<'id' | 'url' | 'method', string> & { headers: Record<string, string>; body?: string }

/** The plugins of the Android project with their methods, as their sources have them: a call of any other fails. */
function plugins() {
  // A line with '../node_modules/x/android' yields node_modules/x/android, whose sources are then
  // read from src/main below it.
  const others = readFileSync('android/capacitor.settings.gradle', 'utf8').matchAll(/'\.\.\/(node_modules\/.*?)'/g)
  const folders = ['android/app', ...[...others].map(([, folder]) => folder!)].map((folder) => join(folder, 'src/main'))
  const sources = folders.flatMap((folder) =>
    readdirSync(folder, { recursive: true, encoding: 'utf8' })
      .filter((file) => file.endsWith('.java'))
      .map((file) => readFileSync(join(folder, file), 'utf8')),
  )
  // The first group holds the annotation's arguments, if it has some, and the second the method's
  // name; further annotations between the two are skipped.
  const METHOD = /@PluginMethod(\(.*?\))?\s+(?:@\w+(?:\(.*?\))?\s+)*public void (\w+)/g
  const method = (name: string, rtype?: string) => ({ name, rtype })
  return sources.flatMap((source) => {
    // a plugin without a name of its own has that of its class
    const [, name] = /@CapacitorPlugin(?:\([^]*?name = "|[^"]*?\sclass )(\w+)/.exec(source) ?? []
    if (!name) return []
    const own = [...source.matchAll(METHOD)].map(([, returns = '', name]) =>
      method(name!, returns.includes('CALLBACK') ? 'callback' : returns.includes('NONE') ? undefined : 'promise'),
    )
    // Plugins inherit these from Capacitor's base class, so the search through their own sources
    // need not find them.
    const common = [method('addListener'), method('removeListener'), method('checkPermissions', 'promise')]
    return { name, methods: [...own, ...common, method('requestPermissions', 'promise')] }
  })
}

/** height of the phone's bars in px; the app extends beneath both */
export const BARS = 48
const BRIDGE = 'node_modules/@capacitor/android/capacitor/src/main/assets/native-bridge.js'

/** The local cloud as one that was not made for browsers: it allows no web page of another origin anything. */
const forAppsAlone = (cloud: string) =>
  createServer((ask, answer) => {
    // A browser asks this first before cross-origin calls with, say, a JSON body; the refusal
    // makes such a `fetch` from the page fail.
    if (ask.method === 'OPTIONS') return void answer.writeHead(405).end()
    // With the cloud on port 4000, /eu/api/x goes to /api/x on port 4001, and /api/x stays on
    // 4000.
    const [, europe, path] = /^(\/eu)?(.*)$/.exec(ask.url!)!
    const port = Number(new URL(cloud).port) + (europe ? 1 : 0)
    const { method, headers } = ask
    const passed = request({ port, path, method, headers }, (told) => {
      // Without these headers the page cannot read an answer from another origin, even where no
      // question came first.
      const own = Object.entries(told.headers).filter(([name]) => !name.startsWith('access-control-'))
      told.pipe(answer.writeHead(told.statusCode!, Object.fromEntries(own)))
    })
    passed.on('error', () => answer.destroy())
    // When the app hangs up, the call to the cloud ends too; otherwise an endless stream would
    // stay open behind it.
    answer.on('close', () => passed.destroy())
    ask.pipe(passed)
  })
async function urlOf(server: Server) {
  // Port 0 lets the system pick a free one, so the address is known only once the server listens.
  await new Promise<void>((resolve) => server.listen(0, 'localhost', resolve))
  return `http://localhost:${(server.address() as AddressInfo).port}/`
}

/**
 * Stands in for an Android phone with the packed app. The app is served as from the phone, with the cloud elsewhere,
 * and its calls to the phone arrive here through Capacitor's own script.
 */
export class AndroidPhone {
  /** every call that the app has made to the phone, as "Plugin.method" */
  readonly asked: { what: string; options: Record<string, unknown> }[] = []
  /** what the user has allowed so far */
  readonly allowed: Record<string, string> = { call: 'prompt', camera: 'prompt', microphone: 'prompt' }
  /** what the cloud answers to addresses with a certain part, in place of the local one */
  readonly answered: Record<string, object> = {}
  /** what the user answers when asked for more */
  says = 'granted'
  url = ''
  /**
   * From "Plugin.event" to the callback to call; a later registration for the same event replaces
   * the earlier one.
   */
  private readonly listeners = new Map<string, string>()
  private readonly lines = new Map<string, AbortController>()
  private readonly servers: Server[] = []

  /**
   * Replies by "Plugin.method". They are functions so that `allowed` and `says` are read at the
   * time of the call; where one returns undefined, the reply's JSON has no `data`.
   */
  private readonly answers: Record<string, Answer> = {
    'App.exitApp': () => undefined,
    'App.minimizeApp': () => undefined,
    'Device.getId': () => ({ identifier: 'phone-1' }),
    'Device.getInfo': () => ({ operatingSystem: 'android', osVersion: '14', model: 'Phone' }),
    'Files.install': () => undefined,
    'Files.open': () => undefined,
    'Haptics.vibrate': () => undefined,
    'Http.stop': ({ id }) => this.lines.get(String(id))?.abort(),
    'Network.getStatus': () => ({ connected: true, connectionType: 'wifi' }),
    'Phone.checkPermissions': () => this.allowed,
    'Phone.requestPermissions': ({ permissions }) => {
      for (const one of permissions as string[]) this.allowed[one] = this.says
      return this.allowed
    },
    'Phone.call': () => undefined,
    'Phone.openSettings': () => undefined,
    'Phone.paint': () => undefined,
    'Phone.pin': () => ({ asked: true }),
    'Phone.share': () => undefined,
    'SystemBars.hide': () => undefined,
    'SystemBars.setStyle': () => undefined,
    'SystemBars.show': () => undefined,
  }

  constructor(
    private readonly page: Page,
    private readonly cloud: string,
    private readonly market: 'en' | 'cn' = 'en',
  ) {}

  /** Packs the app for the cloud and starts it. `code` is what the phone's camera sees. */
  async switchOn(code: string) {
    const serve = (server: Server) => {
      this.servers.push(server)
      return urlOf(server)
    }
    const cloud = await serve(forAppsAlone(this.cloud))
    const folder = join(process.env.JOURNEYS_DIST!, `../phone-${this.market}`)
    buildInto(folder, { ...process.env, MARKET: this.market, ORIGIN: cloud, CLOUD_EU: `${cloud}eu/api/` })
    const files = appFiles(folder)
    this.url = await serve(createServer((ask, answer) => void files(ask, answer, ask.url!.split('?')[0]!)))
    prepareZXingModule({
      overrides: {
        wasmBinary: readFileSync('node_modules/zxing-wasm/dist/writer/zxing_writer.wasm').buffer as ArrayBuffer,
      },
    })
    const { svg } = await writeBarcode(code, { format: 'QRCode', scale: 8 })
    const screen = await this.page.context().newCDPSession(this.page)
    await screen.send('Emulation.setSafeAreaInsetsOverride', { insets: { top: BARS, bottom: BARS } })
    await this.page.exposeFunction('phoneHears', (text: string) => this.hear(JSON.parse(text) as Call))
    // `androidBridge` is set before Capacitor's script runs, because that script takes its
    // presence as the sign of Android. An empty reply from `phoneHears` is not passed on, as the
    // real one follows later. The camera is a canvas of 480 by 640 with the code, 240 wide, in its
    // middle: (480 - 240) / 2 = 120 and (640 - 240) / 2 = 200. It is redrawn every 100 ms because
    // a captured canvas gives new frames only when painted.
    await this.page.addInitScript(
      `window.androidBridge = {
        postMessage: async (text) => {
          const answer = await phoneHears(text)
          if (answer) androidBridge.onmessage({ data: answer })
        },
      }
      window.Capacitor = { Plugins: {} }
      ${readFileSync(BRIDGE, 'utf8')}
      for (const { name } of (Capacitor.PluginHeaders = ${JSON.stringify(plugins())})) Capacitor.Plugins[name] = {}
      navigator.mediaDevices.getUserMedia = async ({ video }) => {
        if (!video) {
          const sound = new AudioContext()
          await sound.resume()
          const tone = sound.createOscillator()
          const out = sound.createMediaStreamDestination()
          tone.connect(out)
          tone.start()
          return out.stream
        }
        const picture = new Image()
        picture.src = ${JSON.stringify(`data:image/svg+xml,${encodeURIComponent(svg)}`)}
        await picture.decode()
        const canvas = Object.assign(document.createElement('canvas'), { width: 480, height: 640 })
        const draw = () => {
          const paper = canvas.getContext('2d')
          paper.fillStyle = '#fff'
          paper.fillRect(0, 0, 480, 640)
          paper.drawImage(picture, 120, 200, 240, 240)
        }
        setInterval(draw, 100)
        return canvas.captureStream()
      }`,
    )
  }
  switchOff() {
    for (const server of this.servers) server.close()
  }

  /**
   * Returns the reply as text, or undefined when it comes later through `answer`. Registrations of
   * listeners and `Http.send` are left out of `asked`.
   */
  private hear({ callbackId, pluginId, methodName, options }: Call): string | undefined {
    if (methodName === 'addListener') {
      this.listeners.set(`${pluginId}.${String(options.eventName)}`, callbackId)
      return undefined
    }
    const what = `${pluginId}.${methodName}`
    if (what === 'Http.send') return void this.carry(callbackId, options as unknown as Carried)
    this.asked.push({ what, options })
    if (what === 'Files.download') return void this.download(callbackId)
    const answer = this.answers[what]
    if (!answer) throw new Error(`this phone has no answer to ${what}`)
    // `save: false` lets the bridge forget the callback after this reply.
    return JSON.stringify({ callbackId, pluginId, methodName, save: false, success: true, data: answer(options) })
  }

  private async download(callbackId: string) {
    for (const percent of [0, 40, 100]) {
      const over = percent === 100
      // 0 and 40 keep the callback alive for the next report; 100 is the last and releases it.
      await this.answer({ callbackId, save: !over, success: true, data: { percent, over } })
      await this.page.waitForTimeout(300)
    }
  }

  /** calls a cloud as `HttpPlugin.java` does: a stream of events is passed on as it comes, any other answer whole */
  private async carry(callbackId: string, { id, url, method, headers, body }: Carried) {
    const line = new AbortController()
    this.lines.set(id, line)
    try {
      const sent = body && Buffer.from(body, 'base64')
      // The first key that occurs anywhere in the address wins, and the cloud is then not called.
      const [, instead] = Object.entries(this.answered).find(([part]) => url.includes(part)) ?? []
      const answer = instead
        ? Response.json(instead)
        : await fetch(url, { method, headers, body: sent, signal: line.signal })
      const type = answer.headers.get('content-type') ?? undefined
      const pass = (bytes: Uint8Array, over: boolean) => {
        const data = { status: answer.status, type, bytes: Buffer.from(bytes).toString('base64'), over }
        return this.answer({ callbackId, save: !over, success: true, data })
      }
      const flows = type?.startsWith('text/event-stream')
      if (flows) for await (const piece of answer.body!) await pass(piece as Uint8Array, false)
      // A stream ends with an empty message marked `over`, so three pieces make four messages; any
      // other answer is one message that is `over` at once.
      await pass(flows ? new Uint8Array() : new Uint8Array(await answer.arrayBuffer()), true)
    } catch (error) {
      // A call stopped through `Http.stop` ends here as well, as does one that finds no server, so
      // the app is told of a failure instead of waiting on.
      await this.answer({ callbackId, save: false, success: false, error: { message: String(error) } })
    }
  }

  /**
   * Stringified twice: first into the message text that the bridge parses, then into a string
   * literal for the evaluated script.
   */
  private answer = (told: object) =>
    this.page
      .evaluate(`androidBridge.onmessage({ data: ${JSON.stringify(JSON.stringify(told))} })`)
      // the page has been left
      .catch(() => undefined)

  /** tells the app of an event on the phone */
  async tell(event: string, data: object) {
    const callbackId = this.listeners.get(event)
    if (!callbackId) throw new Error(`the app does not listen to ${event}`)
    // `save: true` keeps the listener registered, so the same event can be told again.
    await this.answer({ callbackId, save: true, success: true, data })
  }
  pressBack = () => this.tell('App.backButton', { canGoBack: true })
}
