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

/** How many single values, in lists and records at any depth, are not the same. */
export function differences(a: unknown, b: unknown): number {
  if (Object.is(a, b)) return 0
  if (typeof a !== 'object' || typeof b !== 'object' || !a || !b) return 1
  const keys = new Set([...Object.keys(a), ...Object.keys(b)])
  return [...keys].reduce((sum, key) => sum + differences(a[key as keyof typeof a], b[key as keyof typeof b]), 0)
}

/** Whether two choices hold the same items, in any order. */
export function sameChoice<T>(a: Iterable<T>, b: ReadonlySet<T>): boolean {
  const all = [...a]
  return all.length === b.size && all.every((one) => b.has(one))
}

/** Whether two ids mean the same record: the cloud may write one as a number and the other, as addresses do, as a text. */
export const isSameId = (a?: string | number | null, b?: string | number | null) => String(a ?? '') === String(b ?? '')
