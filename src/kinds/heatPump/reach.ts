import type { HeatPumpListAsk, HeatPumpPartition, HeatPumpUnit } from '@/api/calls/heatPump'
import { api } from '@/api/client'
import { allRows } from '@/api/pages'
import { t } from '@/locale'
import { session } from '@/store/session'
import { listed } from '@/utils/words'
import { isUnpartitioned } from './devices'
import { allSchedules, commandsOf, isOver } from './schedule'

/** A schedule for whatever stands in a partition reaches other heat pumps once these stand elsewhere. */

/** the code of the partition in which a unit stands, and of those above; empty for a unit without one */
type Place = readonly string[]
interface Standing {
  unit: HeatPumpUnit
  place: Place
}
/** each partition with its own units */
const placesIn = (partitions: readonly HeatPumpPartition[], above: Place = []): { place: Place; own: Standing[] }[] =>
  partitions.flatMap((one) => {
    const place = isUnpartitioned(one) ? [] : [...above, String(one.partitionCode)]
    const own = (one.masterOutdoorList ?? []).map((unit) => ({ unit, place }))
    return [{ place, own }, ...placesIn(one.childPartitionList ?? [], place)]
  })

/** the partitions that a query names, and whether it also means units without one */
function placesOf({ partitionCodeList = [], groupQries = [], unGroupDevice }: Partial<HeatPumpListAsk>) {
  const named = groupQries.filter((one) => !isUnpartitioned(one)).map(({ partitionCode }) => partitionCode)
  return {
    codes: [...partitionCodeList, ...named].map(String),
    loose: !!unGroupDevice || groupQries.some(isUnpartitioned),
  }
}
function reaches(query: Partial<HeatPumpListAsk>, { unit, place }: Standing): boolean {
  const { codes, loose } = placesOf(query)
  const name = (query.deviceName ?? '').toLowerCase()
  return (
    unit.isMasterControl !== false &&
    (!query.masterType || unit.masterType === query.masterType) &&
    unit.name.toLowerCase().includes(name) &&
    ((!codes.length && !loose) || (place.length ? place.some((code) => codes.includes(code)) : loose))
  )
}

/**
 * Says which schedules will command heat pumps that they did not, and which no longer will, once all units for which
 * `moves` holds stand in the partition with the code `to`, or in none. Schedules for a partition that is `gone` keep to
 * the units that it has now.
 */
export async function meansForSchedules(
  moves: (standing: Standing) => boolean,
  to = '',
  gone: ReadonlySet<string> = new Set(),
): Promise<string | undefined> {
  const projectId = session.project.value?.id ?? ''
  const [{ data: tree }, schedules] = await Promise.all([
    api.getHeatpumpGroupTree({ projectId, showUngroup: true, showUngroupDevice: true }),
    allRows(api.postSchedulePage, { ...allSchedules, startTime: null, endTime: null, projectId }),
  ])
  const places = placesIn(tree ?? [])
  const place = places.find((one) => one.place.at(-1) === to)?.place ?? []
  const moving = places.flatMap(({ own }) => own).filter(moves)
  const kept: string[] = []
  const lines: string[] = []
  for (const schedule of schedules) {
    if (isOver(schedule)) continue
    const { name } = schedule
    const queries = commandsOf(schedule).flatMap((one) => (one.isQuery && one.hpControlDeviceQry) || [])
    if (queries.some((query) => placesOf(query).codes.some((code) => gone.has(code)))) {
      kept.push(`“${name}”`)
      continue
    }
    const isReached = (one: Standing) => queries.some((query) => reaches(query, one))
    const changed = moving.filter((one) => isReached(one) !== isReached({ ...one, place }))
    const fewer = changed.filter(isReached).length
    const more = changed.length - fewer
    if (more) lines.push(t('schedule.moreUnits', { name, n: more }))
    if (fewer) lines.push(t('schedule.fewerUnits', { name, n: fewer }))
  }
  if (kept.length) lines.push(t('schedule.standFor', { names: listed(kept) }))
  return lines.join('\n') || undefined
}
