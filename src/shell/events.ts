import { getCurrentScope, onScopeDispose } from 'vue'
import { stored } from './storage'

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

/** A record that one page leaves for the next. Whoever takes it has a copy of its own. */
export function handover<T>(key: string) {
  const record = stored<T>(key)
  return {
    put: (value: T) => record.set(value),
    peek: () => record.get(),
    take() {
      const value = record.get()
      record.remove()
      return value
    },
  }
}
