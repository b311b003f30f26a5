import { Capacitor, registerPlugin, type CapacitorHttp, type HttpResponse } from '@capacitor/core'

/** A call as the phone takes it: its bridge carries text alone, so bodies go in base64. */
interface Packed {
  url: string
  method: string
  headers: Record<string, string>
  body?: string
}
interface Piece {
  status: number
  type?: string
  bytes: string
  over: boolean
}
/** Its other side is `HttpPlugin.java`. */
interface AndroidHttp {
  send(call: Packed & { id: string }, heard: (piece: Piece | null, error?: unknown) => void): Promise<string>
  stop(call: { id: string }): Promise<void>
}
const android = registerPlugin<AndroidHttp>('Http')
/** without the browser's side, which would be a part of the app's first file */
const iphone = registerPlugin<typeof CapacitorHttp>('CapacitorHttp')

/** iPhones hand an answer over once it is complete: a long one is silent until then. */
export const comesWhole = () => Capacitor.getPlatform() === 'ios'

/** `fetch` by the phone's own HTTP. */
export async function byPhone(request: Request): Promise<Response> {
  const { url, method, headers, signal } = request
  const body = new Uint8Array(await request.arrayBuffer())
  const call = { url, method, headers: Object.fromEntries(headers), body: body.length ? toBase64(body) : undefined }
  signal.throwIfAborted()
  return comesWhole() ? onIphone(call, signal) : onAndroid(call, signal)
}

let calls = 0
const onAndroid = (call: Packed, signal: AbortSignal) =>
  new Promise<Response>((resolve, reject) => {
    const id = String(++calls)
    let over = false
    let flow!: ReadableStreamDefaultController<Uint8Array>
    const stop = () => {
      if (!over) void android.stop({ id })
      over = true
    }
    const body = new ReadableStream<Uint8Array>({ start: (one) => void (flow = one), cancel: stop })
    const fail = (reason: unknown) => {
      reject(reason as Error)
      flow.error(reason)
    }
    signal.addEventListener('abort', () => {
      stop()
      fail(signal.reason)
    })
    void android.send({ ...call, id }, (piece, error) => {
      if (over) return
      over = !piece || piece.over
      if (!piece) return fail(new TypeError('no answer', { cause: error }))
      flow.enqueue(fromBase64(piece.bytes))
      if (over) flow.close()
      resolve(answerOf(piece.status, piece.type, body))
    })
  })

async function onIphone({ body, ...call }: Packed, signal: AbortSignal): Promise<Response> {
  const stopped = new Promise<never>((_, reject) =>
    signal.addEventListener('abort', () => reject(signal.reason as Error)),
  )
  const asked = iphone.request({ ...call, data: body, dataType: 'file', responseType: 'arraybuffer' })
  const { status, headers, data }: Omit<HttpResponse, 'data'> & { data: unknown } = await Promise.race([asked, stopped])
  const type = headers['content-type'] ?? ''
  // JSON comes parsed, whatever was asked for
  const parsed = typeof data !== 'string' || type.toLowerCase().includes('application/json')
  return answerOf(status, type, parsed ? JSON.stringify(data) : fromBase64(data))
}

/** Statuses without a body: a `Response` with one would fail. */
const EMPTY = [204, 205, 304]
const answerOf = (status: number, type: string | undefined, body: BodyInit) =>
  new Response(EMPTY.includes(status) ? null : body, { status, headers: type ? { 'Content-Type': type } : {} })

function toBase64(bytes: Uint8Array): string {
  let letters = ''
  // in pieces: a function takes only so many arguments
  for (let at = 0; at < bytes.length; at += 8192) letters += String.fromCharCode(...bytes.subarray(at, at + 8192))
  return btoa(letters)
}
function fromBase64(text: string): Uint8Array<ArrayBuffer> {
  const letters = atob(text)
  const bytes = new Uint8Array(letters.length)
  for (let i = 0; i < letters.length; i++) bytes[i] = letters.charCodeAt(i)
  return bytes
}
