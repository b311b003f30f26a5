import { readonly, ref } from 'vue'

const two = (n: number | string) => String(n).padStart(2, '0')

interface Zoned {
  /** such as "GMT+08:00" */
  gmtZoneId?: string
}

// eslint-disable-next-line no-restricted-syntax -- the phone's own zone
export const phoneHours = () => -new Date().getTimezoneOffset() / 60
function zoneHours({ gmtZoneId = '' }: Zoned): number {
  const [, sign, hours, minutes = 0] = /([+-])(\d+):?(\d\d)?/.exec(gmtZoneId) ?? []
  return hours ? (Number(hours) + Number(minutes) / 60) * (sign === '-' ? -1 : 1) : 0
}

/** Whether project and phone have the same time. */
const compareSameTZ = (project: Zoned) => !!project.gmtZoneId && zoneHours(project) === phoneHours()

/** Names the project's time zone behind a label where the phone has another. */
export const getTZLabel = (project: Zoned = {}, label = '') =>
  compareSameTZ(project) ? label : `${label} (${project.gmtZoneId ?? ''})`

let project = (): Zoned | undefined => undefined
/** Sets where the current project comes from, whose clock all functions here go by. */
export const keepTimeOf = (current: typeof project) => void (project = current)

/** Year, month (1 to 12), day, hour, minute and second of a date. */
export const partsOf = (d: Date): number[] => [
  d.getFullYear(),
  d.getMonth() + 1,
  d.getDate(),
  d.getHours(),
  d.getMinutes(),
  d.getSeconds(),
]

/**
 * A moment, now unless given, as a date whose day and hour are those of the current project: its machines live by that
 * clock. Without a project it is the phone's.
 */
export function atProject(moment?: number): Date {
  const [year, month, ...rest] = clockAtProject(moment)
  return new Date(year!, month! - 1, ...(rest as [number, number, number, number]))
}
/** The same as numbers, to write or compare times: a `Date` cannot hold the hour that the phone skips in spring. */
export function clockAtProject(moment?: number): number[] {
  if (moment === undefined) void today.value // reading `today` makes a `computed` run again when the day changes
  return there(moment ?? Date.now())
}
function there(moment: number): number[] {
  const zone = project()
  if (!zone?.gmtZoneId) return partsOf(new Date(moment))
  const shifted = new Date(moment + zoneHours(zone) * 3_600_000)
  return shifted.toISOString().split(/\D/).slice(0, 6).map(Number)
}

const today = ref('')
/** The day that the project has. It changes when `lookAtClock` is called: the app does so every ten seconds. */
export const projectDay = readonly(today)
export const lookAtClock = () => void (today.value = there(Date.now()).slice(0, 3).join('-'))

const TEXT = /^(\d{4})[-/](\d\d?)[-/](\d\d?)(?:[T ](\d\d?):(\d\d)(?::(\d\d))?[.\d]* ?(?:(Z)|([+-]\d\d):?(\d\d))?)?$/
/**
 * The project's time as "2026-03-09 08:05:00", of a moment in ms or as a text. Without a zone the text is taken to be
 * in that time already; what is no time stays as it is.
 */
export function timestampToTime(moment?: number | string): string {
  if (!moment) return ''
  const written = (clock: (number | string)[]) =>
    `${clock.slice(0, 3).map(two).join('-')} ${clock.slice(3).map(two).join(':')}`
  if (!Number.isNaN(Number(moment))) return written(there(Number(moment)))
  const [, year, month, day, hour = 0, minute = 0, second = 0, utc, hours, minutes] = TEXT.exec(String(moment)) ?? []
  if (!year) return String(moment)
  const text = written([year, month!, day!, hour, minute, second])
  return utc || hours ? written(there(Date.parse(text.replace(' ', 'T') + (utc ?? `${hours}:${minutes}`)))) : text
}

/** "2026-03-09 ~ 2026-03-12", or one day if both are the same. */
export function spanText(start = '', end = start): string {
  const [first, last] = [start.slice(0, 10), end.slice(0, 10)]
  return first === last ? first : `${first} ~ ${last}`
}

/** The moment of such a time, in ms. */
export function momentOf(time: string): number {
  const clock = time.split(/\D/).map(Number) as [number, number, ...number[]]
  clock[1]--
  // without a project it is the phone's time
  return project()?.gmtZoneId
    ? Date.UTC(...clock) - zoneHours(project()!) * 3_600_000
    : +new Date(...(clock as [number, number]))
}

/** A time of the project, with its zone behind it if the phone has another. Days alone cannot be misread. */
export const zoned = (time = '') => (project()?.gmtZoneId && /\d:\d\d/.test(time) ? getTZLabel(project(), time) : time)
/** The same without its seconds, for lists. */
export const toTheMinute = (time = '') => zoned(time.slice(0, 16))

/** The project's hours from UTC, for calls that name the zone of their times. */
export const projectHours = () => (project()?.gmtZoneId ? zoneHours(project()!) : phoneHours())
