import type { LiftStatus } from '../../src/api/calls/lift'
import { addFamily, ON_OFF, type Family, type Words, type Building, type Unit, type Site } from '../model/machines'
import { buildingOf, faultOf, firstSettings, named } from '../building/units'
import { Wear, type FaultKind } from '../model/wear'
import { chance, now } from '../core/clock'
import { refuse, say, type Call } from '../core/serve'
import { siteByCode, visible } from '../projects'

/** Lifts go up and down by themselves. The air conditioner of each car is a unit of the building like any other. */
export interface Car {
  air: Unit
  outCode: string
  hasAir: boolean
  floors: number
  floor: number
  target: number
  open: boolean
  runs: number
  /** when it moves on by a floor, opens or closes */
  next: number
  /** what happens to people in it */
  events: Wear
  /** the day of its last yearly service, counted from 1970 */
  serviced: number
}

const DAY = 86_400_000
export const TRAVEL = 1500
export const OPEN = 4000

/** What the air conditioner of a car can be told. */
const abilities: Family['abilities'] = {
  acStatus: { title: ['Air conditioner', '空调'], labels: ON_OFF, first: (dice) => (dice('on') < 0.7 ? '1' : '0') },
  acMode: {
    title: ['Run mode', '运行模式'],
    first: (dice) => (dice('mode') < 0.6 ? '3' : dice('mode') < 0.8 ? '1' : '7'),
    labels: [
      ['3', 'Cool', '制冷'],
      ['1', 'Heat', '制热'],
      ['7', 'Fan', '送风'],
    ],
  },
  acTempSetting: {
    title: ['Temperature', '设定温度'],
    first: (dice) => String(21 + Math.floor(dice('temp') * 6)),
    more: { unit: '℃', limit: { min: 16, max: 30, step: 1 } },
  },
  acFanSpeedSetting: {
    title: ['Fan speed', '风速'],
    labels: ['1', '2', '3'].map((n) => [n, n, `${n}档`]),
    first: (dice) => String(1 + Math.floor(dice('fan') * 3)),
  },
  acSterilizationSetting: { title: ['Sterilization', '除菌'], labels: ON_OFF },
}

const EVENTS: readonly FaultKind[] = [
  { code: 'retention', level: '', name: 'Somebody stays in the car', cn: '人员滞留' },
  { code: 'personnelFall', level: '', name: 'Somebody has fallen', cn: '人员跌倒' },
]

const PARTS: readonly Words[] = [
  ['Lobby', '大堂'],
  ['North wing', '北翼'],
  ['South wing', '南翼'],
  ['Car park', '车库'],
  ['Service', '服务'],
]
const fleets = new WeakMap<Building['site'], Car[]>()
export const fleetOf = (site: Site) => fleets.get(buildingOf(site).site) ?? []

function fill({ site, units }: Building, many: number) {
  const began = now()
  const today = Math.floor((began + site.zone * 3_600_000) / DAY)
  const made = Array.from({ length: many }, (_, i): Car => {
    const dice = (what: string) => chance(site.id, i, what)
    const floors = 8 + Math.floor(dice('floors') * 24)
    const floor = 1 + Math.floor(dice('floor') * floors)
    const outCode = `${site.code}-L${String(i + 1).padStart(2, '0')}`
    const isServiced = i === 15
    const [part, local] = PARTS[i % PARTS.length]!
    const air: Unit = {
      family,
      nid: `n${site.id}-${i + 1}`,
      siteId: site.id,
      name: named(site, [`${part} lift ${i + 1}`, `${i + 1}号${local}电梯`]),
      number: outCode,
      type: { code: 'elevator', name: 'Lift', picture: 'lift-air' },
      groupId: 0,
      systemId: '',
      settings: {
        onOff: isServiced ? '0' : '1', // a lift rests while it is serviced
        runMode: '1',
        ...firstSettings(abilities, 'elevator', dice),
      },
      since: began,
      from: 27,
      offline: i === 9,
      wear: new Wear(`n${site.id}-${i + 1}`, family.faults, i === 4 ? 'now' : i % 6 === 1 ? 'at times' : 'never'),
      vip: false,
    }
    units.set(air.nid, air)
    return {
      air,
      outCode,
      hasAir: i % 8 !== 6,
      floors,
      floor,
      target: floor,
      open: false,
      runs: 1200 + i,
      next: began + dice('wait') * 6000,
      events: new Wear(`${air.nid}.car`, EVENTS, 'at times', 0.02),
      // the next service of each of the others is due within twelve days
      serviced: isServiced
        ? today
        : today + 1 + Math.floor(dice('due') * 12) - 15 * (1 + Math.floor(dice('year') * 23)),
    }
  })
  fleets.set(site, made)
}

const family: Family = {
  id: 'elevator',
  abilities,
  scenes: ['single', 'batch'],
  faults: [
    { code: 'E21', level: 'LEVEL_ONE', name: 'Abnormal car shaking', cn: '轿厢异常晃动' },
    { code: 'E32', level: 'LEVEL_TWO', name: 'Door closing timeout', cn: '关门超时' },
    { code: 'E35', level: 'LEVEL_THREE', name: 'Door keeps reopening', cn: '反复开关门' },
    { code: 'E10', level: 'ELEVATOR_ENTRAPMENT', name: 'The car stands between two floors', cn: '轿厢停在层间' },
  ],
  power: ({ settings }) => (settings.acStatus === '1' ? 0.8 : 0.05),
  usual: 12,
  aim: ({ settings: { acStatus, acMode, acTempSetting } }) =>
    acStatus === '1' && acMode !== '7' ? Number(acTempSetting) : 28,
  fill,
}
addFamily(family)

export function statusOf({ air }: Car): LiftStatus {
  if (air.offline) return 'offline'
  if (air.settings.onOff === '0') return 'maintenance'
  return faultOf(air) ? 'fault' : 'normal'
}

/** Brings a car to where it is by now. */
export function upToDate(car: Car): Car {
  const time = now()
  if (statusOf(car) !== 'normal') return car
  if (time - car.next > 600_000) car.next = time // after a longer pause it goes on from where it stood
  while (car.next <= time) {
    if (car.open) {
      car.open = false
      car.next += 1000 + chance(car.outCode, car.runs, 'rest') * 12_000
    } else if (car.floor === car.target) {
      car.target = 1 + Math.floor(chance(car.outCode, car.runs++) * car.floors)
    } else {
      car.floor += Math.sign(car.target - car.floor)
      car.open = car.floor === car.target
      car.next += car.open ? OPEN : TRAVEL
    }
  }
  return car
}

/** The lifts of a project that the caller reaches. */
const reached = (site: Site) => fleetOf(site).filter(({ air }) => site.only?.has(air.nid) ?? true)
export const carsOf = (call: Call, projectCode: unknown) => reached(siteByCode(call, projectCode))

/** A lift that the caller names by its own code. */
export const carFor = (call: Call, outCode: unknown, projectCode?: unknown): Car =>
  upToDate(
    (projectCode === undefined
      ? visible(call)
          .filter(({ holds }) => holds.elevator)
          .flatMap(reached)
      : carsOf(call, projectCode)
    ).find((car) => car.outCode === outCode) ?? refuse(say(call, 'There is no such lift', '电梯不存在'), 404),
  )
