/** The phone's key-value storage. Each key is declared once, by the module that owns its record. */
export interface Stored<T> {
  readonly key: string
  get(): T | undefined
  set(value: T): void
  remove(): void
}

const declared = new Set<string>()
const spare = new Map<string, string>() // used where the phone refuses storage

function read(key: string): string | null {
  try {
    return spare.get(key) ?? localStorage.getItem(key)
  } catch {
    return spare.get(key) ?? null
  }
}

type Fits = (value: unknown) => boolean
const any: Fits = () => true
function parsed<T>(text: string | null, fits: Fits): T | undefined {
  if (!text) return undefined
  try {
    const value: unknown = JSON.parse(text)
    return fits(value) ? (value as T) : undefined
  } catch {
    return undefined // written by something else
  }
}

/** Declares a record. Stored values that `fits` refuses count as none: another version of the app may have left them. */
export function stored<T>(key: string, fits = any): Stored<T> {
  if (declared.has(key) && !import.meta.hot) throw new Error(`the key "${key}" is declared twice`)
  declared.add(key)
  return {
    key,
    get: () => parsed(read(key), fits),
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

/** its key in `sessionStorage`: an empty text there means that it was removed, none that the window is new */
const own = (key: string) => `own:${key}`
/**
 * A record that each window of a browser has for itself: it begins with what the last window had, and later changes in
 * other windows do not reach it.
 */
export function storedHere<T>(key: string, fits = any): Stored<T> {
  const last = stored<T>(key, fits)
  let here: Storage | undefined
  try {
    here = sessionStorage
    if (here.getItem(own(key)) === null) here.setItem(own(key), localStorage.getItem(key) ?? '')
  } catch {
    return last // the phone refuses storage: there is one window
  }
  return {
    key,
    get: () => parsed(here.getItem(own(key)), fits),
    set(value) {
      here.setItem(own(key), JSON.stringify(value))
      last.set(value)
    },
    remove() {
      here.setItem(own(key), '')
      last.remove()
    },
  }
}
/** After this, the next start of this window takes over what the last window had. */
export function forgetWindow() {
  for (const key of Object.keys(sessionStorage)) if (key.startsWith('own:')) sessionStorage.removeItem(key)
}

/** Empties the storage but for the given keys. */
export function clearStorage(kept: readonly string[]) {
  spare.clear()
  try {
    for (const key of Object.keys(sessionStorage))
      if (key.startsWith('own:') && !kept.includes(key.slice(4))) sessionStorage.setItem(key, '')
    for (const key of Object.keys(localStorage)) if (!kept.includes(key)) localStorage.removeItem(key)
  } catch {
    // nothing was kept there
  }
}
