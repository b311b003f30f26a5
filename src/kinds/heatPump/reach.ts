import type { HeatPumpListAsk, HeatPumpPartition, HeatPumpUnit } from '@/api/calls/heatPump'
import { api } from '@/api/client'
import { allRows } from '@/api/pages'
import { t } from '@/locale'
import { session } from '@/store/session'
import { bracketed, listed } from '@/utils/words'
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
  const [keep, join, leave]: string[][] = [[], [], []]
  for (const schedule of schedules) {
    if (isOver(schedule)) continue
    const queries = commandsOf(schedule).flatMap((one) => (one.isQuery && one.hpControlDeviceQry) || [])
    const name = `“${schedule.name}”`
    if (queries.some((query) => placesOf(query).codes.some((code) => gone.has(code)))) {
      keep.push(name)
      continue
    }
    const isReached = (one: Standing) => queries.some((query) => reaches(query, one))
    const before = moving.filter(isReached)
    const after = moving.filter((one) => isReached({ ...one, place }))
    const many = (some: readonly Standing[], others: readonly Standing[]) => {
      const n = some.filter((one) => !others.includes(one)).length
      return n ? [name + bracketed(t('schedule.units', { n }))] : []
    }
    join.push(...many(after, before))
    leave.push(...many(before, after))
  }
  const lines = [
    keep.length && t('schedule.standFor', { names: listed(keep) }),
    join.length && t('schedule.joined', { names: listed(join) }),
    leave.length && t('schedule.left', { names: listed(leave) }),
  ]
  return lines.filter(Boolean).join('\n') || undefined
}
