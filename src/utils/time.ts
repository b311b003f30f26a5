const two = (n: number) => String(n).padStart(2, '0')

/** The phone's local time as "2026-03-09 08:05:00"; nothing gives nothing. */
export function timestampToTime(moment?: number | string): string {
  if (!moment) return ''
  const at = new Date(moment)
  const day = [at.getFullYear(), two(at.getMonth() + 1), two(at.getDate())].join('-')
  return `${day} ${[at.getHours(), at.getMinutes(), at.getSeconds()].map(two).join(':')}`
}

interface Zoned {
  /** such as "GMT+08:00" */
  gmtZoneId?: string
}

const phoneHours = () => -new Date().getTimezoneOffset() / 60
function zoneHours({ gmtZoneId = '' }: Zoned): number {
  const [, sign, hours, minutes = 0] = /([+-])(\d+):?(\d\d)?/.exec(gmtZoneId) ?? []
  return hours ? (Number(hours) + Number(minutes) / 60) * (sign === '-' ? -1 : 1) : 0
}

/** The project keeps the phone's time. */
const compareSameTZ = (project: Zoned) => !!project.gmtZoneId && zoneHours(project) === phoneHours()

/** How many hours the phone is ahead of the project. */
export const offsetUTC = (project: Zoned = {}) => (compareSameTZ(project) ? 0 : phoneHours() - zoneHours(project))

/** Names the project's time zone behind a label where the phone has another. */
export const getTZLabel = (project: Zoned = {}, label = '') =>
  compareSameTZ(project) ? label : `${label} (${project.gmtZoneId ?? ''})`
