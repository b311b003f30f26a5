import type { ResponseDetail } from '@/api/calls/powerPlant'

/** How long a task can still be rejected. */
export type Window = { still: 'min' | 's'; left: number } | { still?: undefined; never: boolean }

/** Whole minutes down to ten, then whole seconds. Level 0 can never be rejected. */
export function windowOf(
  { responseLevel, confirmLimitTime }: Pick<ResponseDetail, 'responseLevel' | 'confirmLimitTime'>,
  now: number,
): Window {
  const left = new Date(confirmLimitTime).getTime() - now
  if (!Number(responseLevel) || !(left > 0)) return { never: !Number(responseLevel) }
  const seconds = Math.trunc(left / 1000)
  return seconds > 600 ? { still: 'min', left: Math.trunc(seconds / 60) } : { still: 's', left: seconds }
}
