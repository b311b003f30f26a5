import { isHeatPump } from '../cloud/building/heatPump'
import type { Building, Unit } from '../cloud/model/machines'

/** A machine as it is, without what passes by itself: temperatures, faults, the way of a lift. */
export type Picture = Readonly<Record<string, unknown>>

export const pictureOf = (unit: Unit): Picture => {
  const { name, groupId, offline, settings } = unit
  return {
    ...settings,
    name,
    groupId,
    offline,
    ...(isHeatPump(unit) && { standsBy: unit.ready && settings.onOff === '0' }),
  }
}
export const pictures = ({ units }: Building) => new Map([...units].map(([nid, unit]) => [nid, pictureOf(unit)]))

export interface Change {
  nid: string
  name: string
  value: unknown
}
/** What has changed in a machine since `before`. */
export const changesFrom = (before: ReadonlyMap<string, Picture>, unit: Unit): Change[] =>
  Object.entries(pictureOf(unit)).flatMap(([name, value]) =>
    before.get(unit.nid)![name] === value ? [] : { nid: unit.nid, name, value },
  )
