/** Days that are left out of a schedule: "2024-05-01", or both ends of a span with "~" between them. */

/** A tapped day ends the span that the entry has begun, or begins the entry anew. */
export function withDay(entry: string, day: string): string {
  if (!entry || entry.includes('~')) return day
  return [entry, day].sort().join('~')
}

/** The classes of a day in a calendar, if it is left out: alone, at an end or in the middle of a span. */
export function rangeMarks(entries: readonly string[], day: string): string[] {
  return entries.filter(Boolean).flatMap((entry) => {
    const [first = '', last = first] = entry.split('~')
    if (day < first || day > last) return []
    if (first === last) return ['picked']
    return day === first ? ['from', 'picked'] : day === last ? ['to', 'picked'] : ['between']
  })
}
