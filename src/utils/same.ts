/** Whether two answers of the cloud, or two choices, say the same. */
export function same(a: unknown, b: unknown): boolean {
  if (Object.is(a, b)) return true
  if (a instanceof Set && b instanceof Set) return sameChoice(a, b)
  if (typeof a !== 'object' || typeof b !== 'object' || !a || !b || Array.isArray(a) !== Array.isArray(b)) return false
  const keys = Object.keys(a)
  return (
    keys.length === Object.keys(b).length &&
    keys.every((key) => key in b && same(a[key as keyof typeof a], b[key as keyof typeof b]))
  )
}

/** Whether two choices hold the same items, in any order. */
export function sameChoice<T>(a: Iterable<T>, b: ReadonlySet<T>): boolean {
  const all = [...a]
  return all.length === b.size && all.every((one) => b.has(one))
}

/** Whether two ids mean the same record: the cloud may write one as a number and the other, as addresses do, as a text. */
export const isSameId = (a?: string | number | null, b?: string | number | null) => String(a ?? '') === String(b ?? '')
