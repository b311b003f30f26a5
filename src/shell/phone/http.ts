import { Capacitor } from '@capacitor/core'

/** A call as it was sent, and how it ended. */
export interface WatchedCall {
  request: Request
  answer?: Response
  took: number
}
let watcher: ((call: WatchedCall) => void) | undefined
/** Shows every call to whoever looks for a fault. */
export const watchCalls = (fn: typeof watcher) => void (watcher = fn)

// no browser needs it
const byPhone = async (request: Request) => (await import('./ownHttp')).byPhone(request)

/**
 * `fetch` for whatever the app asks other machines. On a phone it is the phone's own HTTP, so that no cloud has to allow
 * web pages of the app's origin.
 */
export async function send(url: string | URL, init: RequestInit = {}): Promise<Response> {
  const watched = watcher && new Request(url, { ...init, signal: null })
  const start = Date.now()
  let answer: Response | undefined
  try {
    const elsewhere = new URL(url, location.href).origin !== location.origin
    answer = await (elsewhere && Capacitor.isNativePlatform() ? byPhone(new Request(url, init)) : fetch(url, init))
    return answer
  } finally {
    if (watched) watcher?.({ request: watched, answer: answer?.clone(), took: Date.now() - start })
  }
}
