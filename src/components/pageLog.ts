/*
 * Keeps a log in memory of console output, uncaught errors and network calls. The `debugging`
 * switch starts it: calls come through `watchCalls`, the rest through hooks set in `listen`, and
 * each ends in `note` as one line of `logLines`. Bodies pass through `masked` first.
 */
import { shallowReactive, watch } from 'vue'
import { forgotten } from '@/shell/events'
import { watchCalls, type WatchedCall } from '@/shell/phone/http'
import { debugging } from './debugging'

export const logLines = shallowReactive<string[]>([])
const MOST = 500
forgotten.on(() => void (logLines.length = 0)) // it holds answers with names and addresses

/**
 * An error is taken by its stack, as JSON would make "{}" of it. What JSON refuses, such as a
 * circular object, becomes a plain string.
 */
function note(kind: string, parts: readonly unknown[]) {
  const text = parts.map((part) => {
    if (part instanceof Error) return part.stack ?? part.message
    try {
      return typeof part === 'string' ? part : JSON.stringify(part)
    } catch {
      return String(part)
    }
  })
  // eslint-disable-next-line no-restricted-syntax -- the phone's own log
  logLines.push(`${new Date().toLocaleTimeString()} ${kind} ${text.join(' ')}`)
  // The oldest line makes room once there are 501.
  if (logLines.length > MOST) logLines.shift()
}

/** The session comes and goes as `data` that is a text. */
const SECRET = /pass|pwd|token|session|secret|sign|captcha|^(key|code|data|verificationCode)$/i
const LONGEST = 2000
/** A record, or what a form holds, without what would let others in. */
function masked(text: string): string {
  // The reviver sees every level of the record. Only texts are replaced: `data` that is an object
  // stays readable.
  try {
    const record: unknown = JSON.parse(text, (key, value: unknown) =>
      typeof value === 'string' && SECRET.test(key) ? '***' : value,
    )
    return JSON.stringify(record).slice(0, LONGEST)
  } catch {
    // What is not JSON cannot be masked by key, so only its length is told.
    return `${text.length} characters`
  }
}
async function noteCall({ request, answer, took }: WatchedCall) {
  const url = new URL(request.url)
  // The set is a copy of the keys, since `set` changes the parameters during the loop.
  for (const key of new Set(url.searchParams.keys())) if (SECRET.test(key)) url.searchParams.set(key, '***')
  // An event stream is not read: its text would be complete only when the stream ends.
  const flows = answer?.headers.get('Content-Type')?.startsWith('text/event-stream')
  // If reading fails, both are undefined and the line is written without bodies.
  const [asked, told] = await Promise.all([request.text(), flows ? '' : answer?.text()]).catch(() => [])
  const parts = [`${url.pathname}${url.search}`, answer?.status ?? 'no answer', `${took} ms`]
  note(request.method, [...parts, ...(asked ? ['\n→', masked(asked)] : []), ...(told ? ['\n←', masked(told)] : [])])
}

/**
 * Stays true once set: wrapping the console a second time would log each line twice.
 */
let listening = false
function listen() {
  listening = true
  for (const kind of ['log', 'info', 'warn', 'error'] as const) {
    const write = console[kind].bind(console)
    console[kind] = (...parts: unknown[]) => {
      write(...parts)
      if (debugging.value) note(kind, parts)
    }
  }
  addEventListener('error', (event) => note('error', [event.error ?? event.message]))
  addEventListener('unhandledrejection', (event) => note('error', [event.reason]))
}

// Runs at once if the switch was left on, so that the log starts with the page.
watch(
  debugging,
  (on) => {
    watchCalls(on ? (call) => void noteCall(call) : undefined)
    if (on && !listening) listen()
  },
  { immediate: debugging.value },
)
