import { getCurrentScope, onScopeDispose } from 'vue'

/** An app-wide event. A listener ends with the page or component that added it. */
export function appEvent<T = void>() {
  const listeners = new Set<(value: T) => void>()
  return {
    emit(value: T) {
      for (const listener of [...listeners]) listener(value)
    },
    on(listener: (value: T) => void): () => void {
      listeners.add(listener)
      const off = () => void listeners.delete(listener)
      if (getCurrentScope()) onScopeDispose(off)
      return off
    },
  }
}

const left = new Map<string, unknown>()
/**
 * A record that one page leaves for the next, in memory only. It is not copied, since copying ten thousand units would
 * cost a slow phone frames: neither page may change it.
 */
export function handover<T>(key: string) {
  const peek = () => left.get(key) as T | undefined
  return {
    put: (value: T) => void left.set(key, value),
    peek,
    take() {
      const value = peek()
      left.delete(key)
      return value
    },
  }
}
/** Emitted when somebody else may use the app next, who must find nothing of what is in memory. */
export const forgotten = appEvent()
export function forgetHandovers() {
  left.clear()
  forgotten.emit()
}
