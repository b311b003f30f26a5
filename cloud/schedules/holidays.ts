import { dayText } from '../core/clock'
import { refuse, say, serve } from '../core/serve'

const DAY = 86_400_000
/**
 * Holidays by their date, "01-01" in the usual calendar or "1/1" in the Chinese one: how many days before it they
 * begin, and how many days are free.
 */
type Table = Readonly<Record<string, readonly [before: number, days: number]>>
const CHINA: Table = {
  '01-01': [0, 1],
  '04-05': [0, 1],
  '05-01': [0, 5],
  '10-01': [0, 7],
  '1/1': [1, 8],
  '5/5': [0, 1],
  '8/15': [0, 1],
}
const EUROPE: Table = { '01-01': [0, 1], '05-01': [0, 1], '12-25': [0, 2] }
let table = CHINA
const moon = new Intl.DateTimeFormat('en-u-ca-chinese', { month: 'numeric', day: 'numeric', timeZone: 'UTC' })

/** 0 is a free day, 1 a day of a weekend that is worked instead. */
type DayOff = 0 | 1
const years = new Map<string, Map<string, DayOff>>()

function holidaysOf(year: string): Map<string, DayOff> {
  const known = years.get(year)
  if (known) return known
  const found = new Map<string, DayOff>()
  const begin = Date.parse(`${year}-01-01`)
  for (let at = begin; at < Date.parse(`${year}-12-31`); at += DAY) {
    const [before, days] = table[dayText(at, 0).slice(5)] ?? table[moon.format(at)] ?? [0, 0]
    const first = at - before * DAY
    for (let i = 0; i < days; i++) found.set(dayText(first + i * DAY, 0), 0)
    // the first Saturday after a long holiday is worked
    const end = first + days * DAY
    const saturday = dayText(end + (6 - new Date(end).getUTCDay()) * DAY, 0)
    if (days > 3 && !found.has(saturday)) found.set(saturday, 1)
  }
  if (begin) years.set(year, found)
  return found
}
/** Chooses the public holidays: those of China for the domestic market, else European ones. */
export function restAs(market: 'cn' | 'en') {
  table = market === 'cn' ? CHINA : EUROPE
  years.clear()
}
export const dayOff = (day: string) => holidaysOf(day.slice(0, 4)).get(day)

serve({
  getHolidayList: ({ year }, call) =>
    /^\d{4}$/.test(String(year))
      ? [...holidaysOf(String(year))].sort().map(([holiday, type]) => ({ holiday, type }))
      : refuse(say(call, 'Please select date', '请选择日期')),
})
