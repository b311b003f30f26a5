import type { ResponseDetail } from '@/api/calls/powerPlant'

/** How long a task can still be rejected. Without a `unit` it cannot: it is too late, or it `never` could. */
export type RejectTime = { unit: 'min' | 's'; left: number } | { unit?: undefined; never: boolean }

/** Whole minutes down to ten, then whole seconds. Level 0 can never be rejected. */
export function rejectTimeOf(
  { responseLevel }: Pick<ResponseDetail, 'responseLevel'>,
  until: number,
  now: number,
): RejectTime {
  const left = until - now
  if (!Number(responseLevel) || !(left > 0)) return { never: !Number(responseLevel) }
  const seconds = Math.trunc(left / 1000)
  return seconds > 600 ? { unit: 'min', left: Math.trunc(seconds / 60) } : { unit: 's', left: seconds }
}
