const HOURS = 4

/**
 * The labels under values of some hours or days, "2026-12-18 14:00:00" each: every day at its midnight or, within three
 * days, every fourth full hour. The others have none.
 */
export function timeLabels(times: readonly string[]): string[] {
  const isLong = new Set(times.map((time) => time.slice(0, 10))).size > 3
  const part = isLong ? 10 : 13
  return times.map((time, i) => {
    if (time.slice(0, part) === times[i - 1]?.slice(0, part)) return ''
    const [, month, day, hour = '00', minute = '00'] = time.split(/\D/)
    // the first value may lie in the middle of a day or hour
    if (!i && Number(minute) + (isLong ? Number(hour) : 0)) return ''
    if (isLong) return `${month}-${day}`
    return Number(hour) % HOURS ? '' : `${hour}:00`
  })
}
