/*
 * Runs a local cloud as two HTTP servers on neighbouring ports, one for each service centre, over
 * state that both share. Modules imported without a name are loaded for their side effects. A
 * request passes through a fixed series of checks, for pages, uploads, the assistant and test
 * controls, before it reaches an endpoint or the files of the app. WebSockets tell users that
 * their company has changed. startCloud seeds the data before it listens, and the end of the file
 * starts it when run from the command line.
 */
import { gzip } from 'node:zlib'
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http'
import { pathToFileURL } from 'node:url'
import { WebSocketServer, type WebSocket } from 'ws'
import './areas'
import './energy'
import './fanCoils'
import './heatPump/control'
import './heatPump/partitions'
import './helper'
import './home'
import './lift'
import './members'
import './notifications'
import './powerPlant'
import './shortcuts'
import './water'
import { receive, showPicture, staffPage, UPLOAD } from './certification'
import { assistant } from './chat'
import { settle } from './building/commands'
import './building/endpoints'
import { now, setClock } from './core/clock'
import { appFiles } from './core/files'
import { helpPage } from './core/helpPage'
import { sendReport } from './core/pdf'
import { homeSegments } from '../src/api/endpoints/row'
import { answer, asMeant, asTold, findRoute, troubles, type Trouble } from './core/serve'
import { shortcutPage } from './core/shortcutPage'
import { viewerPage } from './core/viewer'
import { changeTenant, tenantChanged } from './account'
import { mapService } from './map'
import { restAs } from './schedules/holidays'
import { receiveRepairPictures, REPAIR_PICTURES } from './lift/pictures'
import { findSession, mailbox, people } from './people'
import { PASSWORD, seed, tourists } from './seed'

export interface CloudOptions {
  /** 0 takes the first free port whose neighbour is free too */
  port?: number
  /** folder of the built app */
  dist?: string
  /** the address to listen on; without it only this machine can connect */
  host?: string
  /** the market of that build: its service centre has the first port, "eu" the next one */
  lang?: 'cn' | 'en'
  /** lets tests and demonstrations set the clock and cause trouble */
  controls?: boolean
  quiet?: boolean
}

/** nine pictures of 5 MB, and what stands around them */
const MOST = 46_000_000
/**
 * Shared by both servers and held in memory; each post trims it to the newest 500.
 */
const usageEvents: unknown[] = []
/** bytes: the app sends its usage events in small batches */
const MOST_EVENTS = 100_000

async function bodyOf(request: IncomingMessage): Promise<Buffer> {
  const parts: Buffer[] = []
  let size = 0
  for await (const part of request as AsyncIterable<Buffer>) {
    // Counted before the part is kept, so memory stays near the limit even without a
    // Content-Length. The RangeError is what serverOf turns into status 413.
    if ((size += part.length) > MOST) throw new RangeError('too much')
    parts.push(part)
  }
  return Buffer.concat(parts)
}

/** Compresses long answers, as a real host does. */
function json(response: ServerResponse, record: unknown, status = 200) {
  const text = JSON.stringify(record)
  const headers = { 'Content-Type': 'application/json', 'Cache-Control': 'no-store' }
  // A missing header becomes the text "undefined", which does not contain gzip, so such a client
  // gets plain JSON.
  if (text.length < 2000 || !String(response.req.headers['accept-encoding']).includes('gzip'))
    return void response.writeHead(status, headers).end(text)
  // The answer is sent later, after json has returned, so callers must not write to the response
  // afterwards. If compression fails the plain text goes out instead.
  gzip(text, { level: 1 }, (error, bytes) => {
    if (error) response.writeHead(status, headers).end(text)
    else response.writeHead(status, { ...headers, 'Content-Encoding': 'gzip', Vary: 'Accept-Encoding' }).end(bytes)
  })
}

/**
 * Writes the characters that mean something in HTML as numbers: "a<b" becomes "a&#60;b".
 */
const escaped = (text: string) => text.replace(/[&<>"]/g, (char) => `&#${char.charCodeAt(0)};`)

/** What stands in for the web pages that other services own. */
const plainPage = (title: string, text: string) =>
  `<!doctype html><meta name="viewport" content="width=device-width"><title>${title}</title><style>html{background:#fff}body{font:16px system-ui;margin:2rem;line-height:1.5}</style><h1>${title}</h1><p>${text}</p>`
const OUTSIDE: Record<string, string> = {
  '/ics-webpage/AIService': plainPage('客服中心', '这里打开厂家的客服页面。'),
  '/static-apps/vom-app/h5': plainPage('Demonstration', 'Here the demonstration application opens.'),
  '/static-apps/vom-pdf-viewer/h5': viewerPage,
  '/static-apps/vom-app-shortcut/h5': shortcutPage,
  '/web/help/feedback': helpPage,
}

function mailboxPage(response: ServerResponse) {
  const rows = mailbox.map(
    ({ to, purpose, code, at }) =>
      `<li><b>${code}</b> ${escaped(to)} · ${escaped(purpose)} · ${new Date(at).toLocaleTimeString()}</li>`,
  )
  response
    .writeHead(200, { 'Content-Type': 'text/html; charset=utf-8' })
    .end(
      `<!doctype html><meta name="viewport" content="width=device-width"><title>Mailbox</title><style>body{font:16px system-ui;max-width:40rem;margin:2rem auto;padding:0 1rem}li{margin:1rem 0}b{font-size:1.5rem;letter-spacing:.1em}</style><h1>Mailbox</h1><p>Codes that the local cloud has sent. Load again for newer ones.</p><ul>${rows.join('') || '<li>None yet.</li>'}</ul>`,
    )
}

/** What tests and demonstrations do to the cloud itself. */
function testControls(
  path: string,
  ask: Record<string, unknown>,
  response: ServerResponse,
  market: CloudOptions['lang'],
) {
  switch (path) {
    case '/local/trouble':
      // A named trouble is added or replaced under its name; a request without a name clears them
      // all.
      if (ask.name) troubles.set(String(ask.name), ask as Trouble)
      else troubles.clear()
      return json(response, { success: true })
    case '/local/clock': {
      const [time, speed] = [Number(ask.time ?? now()), ask.speed === undefined ? undefined : Number(ask.speed)]
      // Speed may be 0, which stops the clock, up to just under a million. The condition is
      // written with a negation so that NaN, which fails every comparison, is refused too.
      if (Number.isNaN(new Date(time).getTime()) || !((speed ?? 1) >= 0 && (speed ?? 1) < 1e6))
        return json(response, { success: false }, 400)
      setClock(time, speed)
      // Comes after setClock, so that it works with the new time.
      settle()
      return json(response, { now: now() })
    }
    case '/local/tenant': {
      const person = people.get(String(ask.userId))
      if (person) changeTenant(person, String(ask.tenantId))
      return json(response, { success: !!person })
    }
    case '/local/reset':
      // Puts back troubles, clock and data. The collected usage events stay.
      troubles.clear()
      setClock(Date.now(), 1)
      seed(market)
      return json(response, { success: true })
    case '/local/events':
      return json(response, usageEvents)
    case '/local/mailbox':
      return json(response, mailbox)
  }
  return json(response, { success: false }, 404)
}

function serverOf(centre: string, options: CloudOptions): Server {
  const files = appFiles(options.dist)
  const server = createServer((request, response) => {
    // The one place where a failed request ends. Too large a body gives 413, anything else 400 and
    // a line in the console. If the headers are already out, a second answer would throw, so
    // nothing more is sent.
    handle(request, response).catch((error: unknown) => {
      const [errorCode, errorMsg] =
        error instanceof RangeError ? [413, 'Too much at once'] : [400, 'This request could not be understood.']
      if (errorCode === 400) console.error(error)
      if (!response.headersSent) json(response, { success: false, errorCode, errorMsg }, errorCode)
    })
  })

  // The first match answers, so the order counts. Uploads come before the JSON parser because
  // their bodies are not JSON, and the assistant gets the raw body too. The /local/ paths must
  // come before the check for api, which would hand them to the app files.
  async function handle(request: IncomingMessage, response: ServerResponse) {
    // The base only lets URL parse a bare path; the host in it is not used.
    const { pathname, searchParams } = new URL(request.url ?? '/', 'http://local')
    // the app may come from another address; the mailbox must stay unreadable to other sites
    if (/^\/((test\/)?api|map|v2)\//.test(pathname)) {
      response.setHeader('Access-Control-Allow-Origin', '*')
    }
    // Answered before anything else looks at the request, as a preflight carries neither body nor
    // session. Browsers may keep the answer for a day.
    if (request.method === 'OPTIONS')
      return void response
        .writeHead(204, {
          'Access-Control-Allow-Headers':
            'language, Sso-Session, App-Version, tz, Project-Type, Content-Type, X-PLX-AppKey, X-DashScope-Async',
          'Access-Control-Allow-Methods': 'GET, POST',
          'Access-Control-Max-Age': '86400',
        })
        .end()
    if (pathname === '/mailbox') return mailboxPage(response)
    const outside = OUTSIDE[pathname]
    if (outside) return void response.writeHead(200, { 'Content-Type': 'text/html; charset=utf-8' }).end(outside)

    // the assistant's service has an address of its own
    const api = /^\/(?:test\/)?api(\/.*)$/.exec(pathname)?.[1] ?? /^\/dify\/.*/.exec(pathname)?.[0]
    const body = request.method === 'POST' ? await bodyOf(request) : undefined
    // Any language header that starts with zh gives Chinese; others, and none at all, give
    // English.
    const language = String(request.headers.language).startsWith('zh') ? 'cn' : 'en'
    if (pathname === '/staff') return staffPage(request, body, response)
    if (pathname.startsWith('/map/')) return mapService(pathname.slice(4), searchParams, response)
    if (sendReport(pathname, searchParams, response)) return
    if (pathname.startsWith('/files/')) return showPicture(pathname.slice(7), response)
    if (api === UPLOAD && body) return void json(response, await receive(body, request.headers, language))
    if (api === REPAIR_PICTURES && body)
      return void json(response, await receiveRepairPictures(body, request.headers, language, centre))
    // A true result means that the assistant has answered by itself.
    if (api && (await assistant({ api, centre, body, request, response }))) return
    let sent: unknown
    try {
      // An empty body counts as nothing sent, since JSON.parse would throw on it.
      sent = body?.length ? JSON.parse(body.toString('utf8')) : undefined
    } catch {
      return void json(response, { success: false, errorCode: 400, errorMsg: 'The request is no JSON' })
    }
    if (pathname === '/v2/event/list') {
      // A batch that is too large or no list is dropped, yet the app is still told that it
      // succeeded.
      if (Array.isArray(sent) && body!.length <= MOST_EVENTS) usageEvents.push(...(sent as unknown[]))
      // With 520 events the 20 oldest go. Below 500 the count is negative, and splice then removes
      // nothing.
      usageEvents.splice(0, usageEvents.length - 500)
      return void json(response, { success: true })
    }
    // Requests without an Origin header count as coming from this host; the controls are not open
    // to pages of another origin.
    const { host, origin = `http://${host}` } = request.headers
    if (options.controls && pathname.startsWith('/local/') && origin === `http://${host}`)
      return void testControls(pathname, (sent ?? {}) as Record<string, unknown>, response, options.lang)
    if (!api) return files(request, response, pathname)

    const route = findRoute(request.method ?? 'GET', api)
    if (!route) return void json(response, { success: false, errorCode: 404, errorMsg: `No such endpoint: ${api}` })
    // Done before the endpoint runs, so that its answer takes in what is settled by now.
    settle()
    const query = Object.fromEntries(searchParams)
    // A list is passed on as it is. Otherwise query and body are merged, and the body wins where
    // both have a name.
    const ask = Array.isArray(sent) ? sent : { ...query, ...(sent as object | undefined) }
    const projectType = String(request.headers['project-type'] ?? '')
    // Without a known session both are undefined, and it is left to answer what the route then
    // does.
    const [session, person] = findSession(String(request.headers['sso-session'] ?? ''), centre) ?? []
    const record = await answer(route, ask, {
      centre,
      language,
      session,
      person,
      projectType,
      origin: `http://${host}`,
      tz: Number(request.headers.tz) || 0,
      energyHome: api.includes(`/${homeSegments.nhmodel}/`),
    })
    if (record === 'cut') {
      // breaks off within the answer: if it had not begun, browsers would send the request again by themselves
      response.writeHead(200, { 'Content-Length': 99 }).write('{', () => request.socket.destroy())
      return
    }
    json(response, record)
  }

  // With noServer the upgrade is handled below, where the caller is checked before any WebSocket
  // exists.
  const sockets = new WebSocketServer({ noServer: true, maxPayload: 1000 })
  /** the token of the session that opened each socket: once that has ended, the socket hears nothing more */
  const open = new Map<WebSocket, string>()
  // The session is looked up again at each change, so a token that has expired or belongs to the
  // other centre finds nobody.
  const off = tenantChanged((personId, record) => {
    for (const [socket, token] of open)
      if (findSession(token, centre)?.[1].id === personId)
        socket.send(JSON.stringify(asTold(['userCard'], { data: record })))
  })
  server.on('upgrade', (request, socket, head) => {
    // Attached first, because an error event that nobody listens for would end the whole process.
    socket.on('error', () => socket.destroy())
    const userId = /^\/(?:test\/)?api\/kelt-basic-account\/tenant\/change\/([^/?]+)$/.exec(request.url ?? '')?.[1]
    // Browsers cannot set headers of their own on a WebSocket, so the token travels as its
    // subprotocol.
    const token = String(request.headers['sec-websocket-protocol'] ?? '')
    const [, person] = findSession(token, centre) ?? []
    // only the users themselves hear that they have changed their company
    if (!person || asMeant(userId) !== encodeURIComponent(person.id))
      return void socket.end('HTTP/1.1 401 Unauthorized\r\n\r\n')
    sockets.handleUpgrade(request, socket, head, (ws) => {
      open.set(ws, token)
      ws.on('error', () => ws.terminate()) // a broken frame ends this socket, not the cloud
      ws.on('close', () => open.delete(ws))
    })
  })
  server.on('close', () => {
    off()
    for (const socket of open.keys()) socket.terminate()
  })
  return server
}

/**
 * Resolves with the port really in use, which matters when 0 was asked for.
 */
const listen = (server: Server, port: number, host = '127.0.0.1') =>
  new Promise<number>((resolve, reject) => {
    server.once('error', reject)
    server.listen(port, host, () => resolve((server.address() as { port: number }).port))
  })
const shut = (server: Server) =>
  new Promise<void>((resolve) => {
    // Stops new connections first, then ends those still open, which close alone would wait for.
    // The callback ignores its error, so a server that never listened resolves as well.
    server.close(() => resolve())
    server.closeAllConnections()
  })

export async function startCloud(options: CloudOptions = {}) {
  restAs(options.lang ?? 'cn')
  seed(options.lang)
  // With port 0 the system may give 52000 while 52001 is taken. Both servers are then made anew
  // and another pair is tried. A port chosen by the caller is not replaced, so its failure is
  // thrown at once.
  for (let tries = 0; ; tries++) {
    const first = serverOf('main', options)
    const second = serverOf('eu', options)
    try {
      const port = await listen(first, options.port ?? 0, options.host)
      await listen(second, port + 1, options.host)
      const url = `http://127.0.0.1:${port}/`
      return { url, port, close: () => Promise.all([shut(first), shut(second)]).then(() => undefined) }
    } catch (error) {
      // Frees the first port when only the second failed; otherwise it would stay taken through
      // the next tries.
      await shut(first).catch(() => undefined)
      if (options.port || tries > 20) throw error
    }
  }
}

// True only when this module is the program itself, so importing startCloud in a test starts
// nothing.
if (process.argv[1] && import.meta.url === pathToFileURL(process.argv[1]).href) {
  const lang = process.env.BUILD_LANG === 'cn' ? 'cn' : 'en'
  const cloud = await startCloud({
    port: Number(process.env.PORT ?? 5210),
    host: process.env.LISTEN,
    dist: process.env.DIST,
    lang,
    controls: !!process.env.LOCAL_CONTROLS,
  }).catch((error: NodeJS.ErrnoException) => {
    console.error(
      error.code === 'EADDRINUSE' ? 'The port or the next one is taken. Choose another: PORT=5300 npm start' : error,
    )
    process.exit(1)
  })
  console.log(`\nVelacor: ${cloud.url}\n\nAccounts, all with the password ${PASSWORD}:`)
  // The Chinese build signs in by phone and the other by email, so the list shows the one that
  // works.
  for (const { person, shows } of tourists)
    console.log(`  ${(lang === 'cn' ? person.phone : person.email).padEnd(34)} ${shows}`)
  console.log(`\nCodes are read at ${cloud.url}mailbox, companies approved at ${cloud.url}staff\n`)
}
