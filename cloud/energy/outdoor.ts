import { gatewayOf, outdoorNumber } from '../building/indoor'
import { buildingOf, tenths } from '../building/units'
import type { Building, Unit } from '../model/machines'
import { chance } from '../core/clock'
import { groupedBy } from '../core/keep'

/** An outdoor unit with the rooms that it serves. */
export interface Outdoor {
  nid: string
  sn: string
  model: string
  gateway: string
  indoor: Unit[]
  /** its rooms as a share of all rooms of the building */
  share: number
  hasMeter: boolean
  troubles: Trouble[]
}

/** What can be wrong with an outdoor unit: the share of units that have it, and the share of days on which it shows. */
const TROUBLES = { poor_heat: [0.15, 1], refrigerant_unusual: [0.12, 0.4] } as const
export type Trouble = keyof typeof TROUBLES

export const POWER = 56 // kW
const ROOMS = 20

const known = new WeakMap<Building['site'], { size: number; list: Outdoor[] }>()

export function outdoorsOf({ site }: Building): Outdoor[] {
  const { units } = buildingOf(site)
  const kept = known.get(site)
  if (kept?.size === units.size) return kept.list
  const rooms = [...units.values()].filter(({ family }) => family.id === 'indoor')
  const systems = groupedBy(rooms, ({ systemId }) => systemId)
  const list = [...systems].flatMap(([systemId, served], system) =>
    Array.from({ length: Math.ceil(served.length / ROOMS) }, (_, i): Outdoor => {
      const indoor = served.slice(i * ROOMS, (i + 1) * ROOMS)
      const nid = `${systemId}-o${i + 1}`
      return {
        nid,
        sn: outdoorNumber(systemId) + (i ? `-${i + 1}` : ''),
        model: `VO-${POWER}${i ? 'S' : 'M'}`,
        gateway: gatewayOf(site),
        indoor,
        share: indoor.length / rooms.length,
        hasMeter: system % 7 !== 6,
        troubles: (Object.keys(TROUBLES) as Trouble[]).filter((one) => chance(one, nid) < TROUBLES[one][0]),
      }
    }),
  )
  known.set(site, { size: units.size, list })
  return list
}

export const troubled = (building: Building, trouble: Trouble) =>
  outdoorsOf(building).filter(({ troubles }) => troubles.includes(trouble))

/** How much of a day's energy an outdoor unit in trouble has wasted. */
export function wastedBy({ nid, share }: Outdoor, trouble: Trouble, day: string, energy: number): number {
  const often = TROUBLES[trouble][1]
  const bad = chance(nid, day) / often
  return bad < 1 ? tenths(energy * share * (0.1 + 0.15 * bad)) : 0
}
