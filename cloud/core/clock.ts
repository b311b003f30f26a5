/** The one clock of the local cloud. Tests and demonstrations set it, or let it run faster. */
let base = Date.now()
let since = performance.now()
let speed = 1

/** the earlier moment that `asOf` pretends it is */
let then: number | undefined

export const now = () => then ?? base + (performance.now() - since) * speed

/** Lets something happen as if it were an earlier moment. */
export function asOf(time: number, happen: () => void) {
  then = time
  try {
    happen()
  } finally {
    then = undefined
  }
}

export function setClock(time: number, faster = speed) {
  base = time
  since = performance.now()
  speed = faster
}

/** Numbers that look like chance and are the same every time for the same words. */
export function chance(...words: (string | number)[]): number {
  let hash = 2166136261
  for (const char of words.join('|')) hash = Math.imul(hash ^ char.charCodeAt(0), 16777619)
  hash = Math.imul(hash ^ (hash >>> 15), 2246822507)
  hash = Math.imul(hash ^ (hash >>> 13), 3266489909)
  return ((hash ^ (hash >>> 16)) >>> 0) / 4294967296
}

const pad = (n: number) => String(n).padStart(2, '0')

/** A moment as "YYYY-MM-DD HH:mm:ss" in a zone given by its hours from UTC. */
export function localText(time: number, hours: number): string {
  const d = new Date(time + hours * 3_600_000)
  return `${dayText(time, hours)} ${pad(d.getUTCHours())}:${pad(d.getUTCMinutes())}:${pad(d.getUTCSeconds())}`
}
export function dayText(time: number, hours: number): string {
  const d = new Date(time + hours * 3_600_000)
  return `${d.getUTCFullYear()}-${pad(d.getUTCMonth() + 1)}-${pad(d.getUTCDate())}`
}
