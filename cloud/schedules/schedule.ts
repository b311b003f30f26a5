import type { ControlItem } from '../../src/api/calls/control'
import type { HeatPumpListAsk, MasterType } from '../../src/api/calls/heatPump'
import type { FamilyId, Building, Unit } from '../model/machines'
import { isHeatPump } from '../building/heatPump'
import { heatPumpsIn } from '../heatPump/query'
import type { Repeat } from './days'

/** Schedules tell heat pumps apart by their master types. */
export type DeviceType = Exclude<FamilyId, 'commercialHeatPump'> | MasterType
export const typeOf = (unit: Unit) => (isHeatPump(unit) ? unit.type.master : (unit.family.id as DeviceType))

export interface Command {
  id: string
  on: boolean
  runTime: string
  orderName: string
  propertyList: readonly ControlItem[]
  /** a command goes to machines of one type */
  deviceType: DeviceType
  nids: readonly string[]
  /** instead of these: the heat pumps that match whenever it runs */
  query?: Partial<HeatPumpListAsk>
}

export interface Schedule extends Repeat {
  id: string
  name: string
  on: boolean
  scheduleType: 'NORMAL' | 'SPECIAL'
  commands: readonly Command[]
  /** 4: a controller in the building made it */
  origin?: number
  /** the saving suggestion that it carries out */
  forgetSmartSchId?: string | number
  /** when it has run: "YYYY-MM-DD HH:mm" */
  ran: Set<string>
}
/** A schedule as somebody sends it: new commands have no id yet. */
export type Draft = Omit<Schedule, 'id' | 'ran'>

/** The units that a command goes to, as far as they stand in the building. */
export const unitsOf = ({ nids, query }: Pick<Command, 'nids' | 'query'>, building: Building): Unit[] =>
  query
    ? heatPumpsIn(building, query).filter(({ managed }) => managed)
    : nids.flatMap((nid) => building.units.get(nid) ?? [])
