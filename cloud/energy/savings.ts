/*
 * Finds indoor units that run on at night or are set too cold or too warm, and reckons the kWh a
 * year that a change would save. The two get calls start from used, which keeps units that ran in
 * the days asked for, narrow these down and group them by leaving time or by place. The two post
 * calls reckon the saving again, with the same nights and beyond, for units and a value that the
 * caller picks. They return a number and switch or lock nothing themselves.
 */
import type { SavingUnit } from '../../src/api/calls/energy'
import { aimOf, HOUR, inVain, isForgotten, MILD, ranBetween } from '../building/energy'
import { unitFor } from '../building/find'
import { tenths } from '../building/units'
import { knows, type Building, type Unit } from '../model/machines'
import { chance } from '../core/clock'
import { groupedBy } from '../core/keep'
import { listIn, refuse, say, serve, type Call } from '../core/serve'
import { buildingFor, needs, needsFor, siteByCode } from '../projects'
import { nextDay } from '../schedules/days'
import { unitsOf } from '../schedules/schedule'
import { timetableOf } from '../schedules/timetable'
import { placeBy, spanIn } from './ask'
import { daysOf, demandAt, textOf, today } from './days'

/** When the last people leave their rooms, and when the first come back. */
const EVENINGS = ['19:30:00', '21:00:00', '22:30:00']
const MORNING = 7

const powerOf = (units: readonly Unit[]) => units.reduce((sum, unit) => sum + unit.family.power(unit), 0)

/** kWh that units take in a year if they run every night from this time until the morning. */
function nights(units: readonly Unit[], time: string): number {
  // Takes HH:MM as well as HH:MM:SS, since seconds are dropped here.
  const [hour, minute] = time.split(':').map(Number) as [number, number]
  const from = hour + minute / 60
  // Hours run on past 24, so a night from 22:30 goes from 22.5 to 31 and demandAt is asked for
  // hours above 24. A time before 7, such as 01:00, belongs to the night already running and ends
  // at 7.
  const until = from < MORNING ? MORNING : MORNING + 24
  let night = 0
  // Steps of a quarter of an hour, each weighted with the demand at its start. Math.min shortens
  // the last one: from 19:40 it starts at 06:55 and counts for five minutes.
  for (let at = from; at < until; at += 0.25) night += demandAt(at) * Math.min(0.25, until - at)
  return tenths(powerOf(units) * night * 365)
}
/** kWh that a year takes more because rooms are set colder or warmer than this temperature. */
const beyond = (units: readonly Unit[], aim: 'cool' | 'heat', temperature: number) =>
  tenths(
    units
      .filter((unit) => aimOf(unit) === aim)
      .reduce((sum, unit) => sum + inVain(unit, { ...MILD, [aim]: temperature }), 0) * 8760,
  )

const shown = (units: readonly Unit[]): SavingUnit[] =>
  units.map(({ nid, number, name }) => ({ id: nid, nid, sn: number, name }))

/** The indoor units that the caller reaches and that ran in these days; none if the building is younger. */
function used(call: Call, ask: { projectCode: string; startDate: string; endDate: string }): Unit[] {
  // These are the units within the caller's reach, while placeBy below serves to see whether the
  // building has any days in the span.
  const { site, units } = buildingFor(call, siteByCode(call, ask.projectCode).id)
  const [first, last] = spanIn(call, ask)
  if (!daysOf(placeBy(call, ask.projectCode), first, last).length) return []
  // Turns local days into moments: in zone 8 a day begins eight hours before midnight UTC. The end
  // is the start of the day after the last, so that the last day counts in full.
  const [from, to] = [first, last + 1].map((day) => (day * 24 - site.zone) * HOUR) as [number, number]
  return [...units.values()].filter((unit) => unit.family.id === 'indoor' && ranBetween(unit, from, to))
}

/** Which units a schedule will switch off. */
const plannedOff = (building: Building) =>
  new Set(
    timetableOf(building)
      .list.filter((one) => one.on && nextDay(textOf(today(building)), one))
      .flatMap(({ commands }) => commands)
      .filter(({ on, propertyList }) => on && propertyList.some(({ name, value }) => name === 'onOff' && value === '0'))
      .flatMap((one) => unitsOf(one, building)),
  )

/** Units by the tower or part of the building in which they are. */
function byPlace({ groups }: Building, units: readonly Unit[]): Unit[][] {
  // Climbs from the unit's group to the topmost one. Units for which no group is found share the
  // key undefined and so form one place together.
  const placeOf = ({ groupId }: Unit) => {
    let place = groups.get(groupId)
    while (place?.parentId) place = groups.get(place.parentId)
    return place
  }
  return [...groupedBy(units, placeOf).values()]
}

/**
 * A unit named twice is taken once, or its power would count double in the saving.
 */
const chosen = (call: Call, nidList: readonly string[]): Unit[] =>
  [...new Set(listIn(call, nidList))].map((nid) => unitFor(call, nid))

serve({
  getDeviceForTurnOff(ask, call) {
    const building = placeBy(call, ask.projectCode)
    needs(call, 'planSwitchOff', building.site)
    const planned = plannedOff(building)
    // Units that a schedule will switch off anyway are left out, as there is nothing more to save.
    // The set compares unit objects, not their ids.
    const forgotten = used(call, ask).filter((unit) => isForgotten(unit) && !planned.has(unit))
    return EVENINGS.flatMap((offTime, i) => {
      // Spreads the units over the three evenings: a chance of 0.5 gives 1.5, rounded down to 1,
      // so 21:00. The number is asked for again in each round, so it must stay the same for a
      // unit, or the unit could appear twice or not at all.
      const units = forgotten.filter(({ nid }) => Math.floor(chance(nid, 'leaves') * EVENINGS.length) === i)
      // Numbered by evening and not by place in the answer, so an evening without units does not
      // shift the ids of the others.
      const id = `${building.site.id}-${ask.startDate}-${i + 1}`
      return units.length ? { id, offTime, offIndoorList: shown(units), offSave: nights(units, offTime) } : []
    })
  },
  getDeviceForTempSetting(ask, call) {
    const building = placeBy(call, ask.projectCode)
    needs(call, 'lockTemperatures', building.site)
    const wasteful = used(call, ask).filter((unit) => inVain(unit) > 0 && knows(unit, 'isLockCoolingTempLower'))
    const groups = (aim: 'cool' | 'heat') =>
      byPlace(
        building,
        wasteful.filter((unit) => aimOf(unit) === aim),
      )
    return {
      heatList: groups('heat').map((units) => ({
        heatTemp: MILD.heat,
        heatIndoorList: shown(units),
        heatSave: beyond(units, 'heat', MILD.heat),
      })),
      coldList: groups('cool').map((units) => ({
        coldTemp: MILD.cool,
        coldIndoorList: shown(units),
        coldSave: beyond(units, 'cool', MILD.cool),
      })),
    }
  },
  postModifyTimeOrDevice({ nidList, forgetOffTime }, call) {
    const units = chosen(call, nidList)
    needsFor(call, units, 'planSwitchOff')
    // Without this check a text that is no time would become NaN, the loop in nights would not
    // run, and the answer would be a saving of 0.
    if (!/^([01]\d|2[0-3]):[0-5]\d(:[0-5]\d)?$/.test(forgetOffTime))
      refuse(say(call, 'Please select a time', '请选择时间'))
    return nights(units, forgetOffTime)
  },
  postModifyTempOrDevice({ nidList, tempSetting, tempType }, call) {
    const units = chosen(call, nidList)
    needsFor(call, units, 'lockTemperatures')
    const temperature = Number(tempSetting)
    // Written as a negated range so that NaN is refused too; 16 and 30 themselves are allowed.
    if (!(temperature >= 16 && temperature <= 30) || !['heat', 'cool'].includes(tempType))
      refuse(say(call, 'The temperature must be from 16 to 30 ℃', '温度须在16到30℃之间'))
    return beyond(units, tempType, temperature)
  },
  postIsSmartSchExist: ({ projectCode }, call) =>
    timetableOf(placeBy(call, projectCode)).list.some(({ forgetSmartSchId }) => forgetSmartSchId !== undefined),
})
