import { ref, shallowReactive, watch } from 'vue'
import { stored } from '@/shell/storage'

/** A hidden switch for finding faults on a phone: while it is on, every page has a button that shows the log. */
const kept = stored<boolean>('openDebuger')
export const debugging = ref(!!kept.get())

export const logLines = shallowReactive<string[]>([])
const MOST = 500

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
  if (logLines.length > MOST) logLines.shift()
}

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

watch(
  debugging,
  (on) => {
    kept.set(on)
    if (on && !listening) listen()
  },
  { immediate: debugging.value },
)
