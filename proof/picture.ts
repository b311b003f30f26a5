import type { Building, Unit } from '../cloud/model/machines'

/** A machine as it is, without what passes by itself: temperatures, faults, the way of a lift. */
export type Picture = Readonly<Record<string, unknown>>

const pictureOf = ({ name, groupId, offline, settings }: Unit): Picture => ({ ...settings, name, groupId, offline })
export const pictures = ({ units }: Building) => new Map([...units].map(([nid, unit]) => [nid, pictureOf(unit)]))

export interface Change {
  nid: string
  name: string
  before: unknown
  value: unknown
}
/** In what a building is otherwise than it was, or should be. */
export const changesFrom = (before: ReadonlyMap<string, Picture>, building: Building): Change[] =>
  [...pictures(building)].flatMap(([nid, now]) =>
    Object.entries(now).flatMap(([name, value]) => {
      const old = before.get(nid)![name]
      return old === value ? [] : { nid, name, before: old, value }
    }),
  )
