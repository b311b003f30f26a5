/** The phone's key-value storage. Each key is declared once, by the module that owns its record. */
export interface Stored<T> {
  readonly key: string
  get(): T | undefined
  set(value: T): void
  remove(): void
}

const declared = new Set<string>()
const spare = new Map<string, string>() // when the phone refuses storage, the app still runs

function read(key: string): string | null {
  try {
    return spare.get(key) ?? localStorage.getItem(key)
  } catch {
    return spare.get(key) ?? null
  }
}

export function stored<T>(key: string): Stored<T> {
  if (declared.has(key) && !import.meta.hot) throw new Error(`the key "${key}" is declared twice`)
  declared.add(key)
  return {
    key,
    get() {
      const text = read(key)
      if (text === null) return undefined
      try {
        return JSON.parse(text) as T
      } catch {
        return undefined // written by something else
      }
    },
    set(value) {
      const text = JSON.stringify(value)
      try {
        localStorage.setItem(key, text)
        spare.delete(key)
      } catch {
        spare.set(key, text)
      }
    },
    remove() {
      spare.delete(key)
      try {
        localStorage.removeItem(key)
      } catch {
        // nothing was kept there
      }
    },
  }
}

/** Empties the storage but for the given keys. */
export function clearStorage(kept: readonly string[]) {
  spare.clear()
  try {
    for (const key of Object.keys(localStorage)) if (!kept.includes(key)) localStorage.removeItem(key)
  } catch {
    // nothing was kept there
  }
}
