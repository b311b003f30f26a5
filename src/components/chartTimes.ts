const HOURS = 4

/**
 * What stands under the values of some days or hours, "2026-12-18 14:00:00" each: every day at its midnight, or within a
 * day or two the full hours. The others have no label.
 */
export function timeLabels(times: readonly string[]): string[] {
  const isLong = new Set(times.map((time) => time.slice(0, 10))).size > 3
  const part = isLong ? 10 : 13
  return times.map((time, i) => {
    if (time.slice(0, part) === times[i - 1]?.slice(0, part)) return ''
    const [, month, day, hour = '00', minute = '00'] = time.split(/\D/)
    // the first value may lie in the middle of something
    if (!i && Number(minute) + (isLong ? Number(hour) : 0)) return ''
    if (isLong) return `${month}.${day}`
    return Number(hour) % HOURS ? '' : `${hour}:00`
  })
}
