/*
 * Simulates the lifts of a project without any timer: a car moves only when somebody asks about
 * it. When a building is filled, each car gets an air conditioner that joins the building's units,
 * and the cars themselves are kept in a fleet looked up by site. The endpoints at the end find a
 * site or car the caller may see, let live catch the car up with the clock, and turn it into the
 * record that the app expects. Status comes from the air conditioner unit, movement from the car,
 * so both halves have to stay tied together.
 */
import type { Lift, LiftStatus } from '../src/api/calls/lift'
import { addFamily, type Family } from './building/family'
import { buildingOf, faultOf, tenths, warmthOf, wordsOf, type Building, type Unit } from './building/units'
import { Wear } from './building/wear'
import { chance, dayText, now } from './core/clock'
import { paged, refuse, serve, type Call } from './core/serve'
import { visible, type Site } from './projects'

/** Lifts go up and down by themselves. The air conditioner of each car is a unit of the building like any other. */
interface Car {
  air: Unit
  outCode: string
  hasAir: boolean
  floors: number
  /**
   * Floors count from 1 up to and including floors.
   */
  floor: number
  /**
   * Equal to floor while the car has nowhere to go; live then draws a new one.
   */
  target: number
  open: boolean
  /**
   * Besides being shown as the number of runs, this feeds chance, so raising it is what makes the
   * next target and rest differ from the last.
   */
  runs: number
  /** when it does the next thing */
  next: number
}

const DAY = 86_400_000
/**
 * Milliseconds for one floor; OPEN is how long the door stays open.
 */
const TRAVEL = 1500
const OPEN = 4000

const ON_OFF = [
  ['0', 'Off', '关'],
  ['1', 'On', '开'],
] as const

/** What the air conditioner of a car can be told. */
const abilities: Family['abilities'] = {
  acStatus: { title: ['Power', '开关机'], labels: ON_OFF },
  acMode: {
    title: ['Run mode', '运行模式'],
    labels: [
      ['3', 'Cool', '制冷'],
      ['1', 'Heat', '制热'],
      ['7', 'Fan', '送风'],
    ],
  },
  acTempSetting: { title: ['Temperature', '设定温度'], more: { unit: '℃', limit: { min: 16, max: 30, step: 1 } } },
  acFanSpeedSetting: { title: ['Fan speed', '风速'], labels: ['1', '2', '3'].map((n) => [n, n, `${n}档`]) },
  acSterilizationSetting: { title: ['Sterilization', '除菌'], labels: ON_OFF },
}

/**
 * The key is the site object held by the building, so readers must go through buildingOf, as
 * fleetOf does. A site that has no fleet yields an empty list.
 */
const fleets = new WeakMap<Building['site'], Car[]>()
const fleetOf = (site: Site) => fleets.get(buildingOf(site).site) ?? []

function fill({ site, units }: Building, many: number) {
  const made = Array.from({ length: many }, (_, i): Car => {
    const dice = (what: string) => chance(site.id, i, what)
    const floors = 8 + Math.floor(dice('floors') * 24)
    // Drawn after floors because it depends on it: with 10 floors and a draw of 0.35 the car
    // starts at 1 + 3 = 4.
    const floor = 1 + Math.floor(dice('floor') * floors)
    const outCode = `${site.code}-L${String(i + 1).padStart(2, '0')}`
    // The index decides the special cases, so a large enough fleet shows every status: i = 4 has a
    // fault now, i = 1, 7, 13 have one at times, i = 9 is offline and i = 15 is in maintenance.
    const air: Unit = {
      family,
      nid: `n${site.id}-${i + 1}`,
      siteId: site.id,
      name: `${['Lobby', 'North wing', 'South wing', 'Car park', 'Service'][i % 5]} lift ${i + 1}`,
      number: outCode,
      type: { code: 'elevator', name: 'Lift', picture: 'lift-air' },
      groupId: 0,
      systemId: '',
      settings: {
        onOff: i === 15 ? '0' : '1', // a maintained lift rests
        runMode: '1',
        acStatus: dice('on') < 0.7 ? '1' : '0',
        acMode: dice('mode') < 0.6 ? '3' : dice('mode') < 0.8 ? '1' : '7',
        acTempSetting: String(21 + Math.floor(dice('temp') * 6)),
        acFanSpeedSetting: String(1 + Math.floor(dice('fan') * 3)),
        acSterilizationSetting: '0',
      },
      since: now(),
      from: 27,
      offline: i === 9,
      wear: new Wear(`n${site.id}-${i + 1}`, family.faults, i === 4 ? 'now' : i % 6 === 1 ? 'at times' : 'never'),
      vip: false,
    }
    // The seventh car and every eighth after it report no air conditioner. Their unit is still
    // created and registered, since name, status and faults are read from it.
    const hasAir = i % 8 !== 6
    units.set(air.nid, air)
    // The first moves are spread over six seconds, so that the cars do not all start together.
    const began = now()
    return {
      air,
      outCode,
      hasAir,
      floors,
      floor,
      target: floor,
      open: false,
      runs: 1200 + i,
      next: began + dice('wait') * 6000,
    }
  })
  fleets.set(site, made)
}

const family: Family = {
  id: 'elevator',
  abilities,
  scenes: ['single', 'batch'],
  faults: [{ code: 'E32', level: '1', name: 'The door closes too late', cn: '关门超时' }],
  power: ({ settings }) => (settings.acStatus === '1' ? 0.8 : 0.05),
  usual: 12,
  // Only cooling and heating aim at the chosen temperature. Switched off or merely blowing, the
  // car tends to 28.
  aim: ({ settings: { acStatus, acMode, acTempSetting } }) =>
    acStatus === '1' && acMode !== '7' ? Number(acTempSetting) : 28,
  fill,
}
addFamily(family)

/**
 * The order is the rule: offline hides maintenance, and maintenance hides a fault. Each car
 * therefore has exactly one status.
 */
function statusOf({ air }: Car): LiftStatus {
  if (air.offline) return 'offline'
  if (air.settings.onOff === '0') return 'maintenance'
  return faultOf(air) ? 'fault' : 'normal'
}

/** Lets a car do what it would have done since somebody last looked. */
function live(car: Car): Car {
  const time = now()
  // A car that is not normal stands still, and its next is left behind. Once it is normal again
  // the gap is treated like any other absence.
  if (statusOf(car) !== 'normal') return car
  if (time - car.next > 600_000) car.next = time // nobody counts what happened overnight
  // Replays the missed steps in order. From floor 3 to 5 with next = 0: at 0 it reaches 4, at 1500
  // it reaches 5 and opens, at 5500 it closes and rests.
  while (car.next <= time) {
    if (car.open) {
      car.open = false
      // A rest of 1 to 13 seconds before a new target is drawn.
      car.next += 1000 + chance(car.outCode, car.runs, 'rest') * 12_000
    } else if (car.floor === car.target) {
      // Takes no time: next stays as it is and the loop goes on at once. If the draw is the
      // present floor, the raised runs gives another draw.
      car.target = 1 + Math.floor(chance(car.outCode, car.runs++) * car.floors)
    } else {
      car.floor += Math.sign(car.target - car.floor)
      car.open = car.floor === car.target
      car.next += car.open ? OPEN : TRAVEL
    }
  }
  return car
}

/**
 * 1 is up, -1 is down and 0 is standing, which includes a car with its door open.
 */
const way = ({ target, floor, open }: Car) => (open ? 0 : Math.sign(target - floor))
const say = (call: Call, en: string, cn: string) => (call.language === 'cn' ? cn : en)

/**
 * Relies on refuse not returning. A project that exists but is of another kind, or not visible to
 * the caller, is answered like one that does not exist.
 */
const siteBy = (call: Call, code: unknown): Site =>
  visible(call).find((site) => site.kind === 'lift' && site.code === code) ??
  refuse(say(call, 'There is no such project', '项目不存在'), 404)

/**
 * The car comes back already caught up with the clock. Callers that know the project pass it as
 * the only place, so a lift of another project is not found; without it all visible lift projects
 * are searched.
 */
const carOf = (call: Call, outCode: unknown, places = visible(call).filter(({ kind }) => kind === 'lift')): Car =>
  live(
    places.flatMap(fleetOf).find((car) => car.outCode === outCode) ??
      refuse(say(call, 'There is no such lift', '电梯不存在'), 404),
  )

function row(car: Car): Lift {
  const { air, outCode, hasAir, floor, open } = car
  const { acStatus, acMode, acFanSpeedSetting, acTempSetting } = air.settings
  // Without an air conditioner hasAir is false, and spreading false adds nothing, so the ac fields
  // are absent rather than empty.
  return {
    nid: air.nid,
    outCode,
    name: air.name,
    status: statusOf(car),
    liftFaultCode: faultOf(air)?.code,
    curFloor: String(floor),
    openCmd: open ? 1 : 2,
    acConnected: hasAir,
    ...(hasAir && {
      acStatus,
      acMode,
      acFanSpeedSetting,
      acTempSetting,
      acCurTemp: String(tenths(warmthOf(air))),
    }),
  }
}

/**
 * Keyed by the code of the parent area. An area has children exactly when its own code is a key
 * here: DE has, DE1 has not.
 */
const AREAS: Record<string, readonly [code: string, en: string, cn: string][]> = {
  '': [
    ['DE', 'Germany', '德国'],
    ['CN', 'China', '中国'],
  ],
  DE: [
    ['DE1', 'Nordhafen', '北港'],
    ['DE2', 'Seeblick', '湖景'],
  ],
  CN: [['CN1', 'Hangzhou', '杭州']],
}

serve({
  queryLiftDeviceStatus({ projectCode }, call) {
    // The cars need not be caught up first, because live changes position and door but not status.
    // The four totals add up to deviceTotal.
    const cars = fleetOf(siteBy(call, projectCode))
    const many = (status: LiftStatus) => cars.filter((car) => statusOf(car) === status).length
    return {
      deviceTotal: cars.length,
      normalTotal: many('normal'),
      maintenanceTotal: many('maintenance'),
      offlineTotal: many('offline'),
      faultTotal: many('fault'),
    }
  },
  getLiftHomeEventList({ projectCode }, call) {
    const list = fleetOf(siteBy(call, projectCode)).flatMap((car) => {
      const fault = faultOf(car.air)
      const status = statusOf(car)
      // An offline car can still have a fault; it is then listed as an event, since its status is
      // not fault.
      const dateType = status === 'fault' ? 'fault' : 'event'
      if (status === 'maintenance')
        return [{ dateType, content: `${car.air.name}: ${say(call, 'is being maintained', '正在检修')}` }]
      return fault ? [{ dateType, content: `${car.air.name}: ${say(call, fault.name, fault.cn)}` }] : []
    })
    return { total: list.length, list }
  },
  getLiftDeviceList(ask, call) {
    const name = String(ask.name ?? '').toLowerCase()
    const cars = fleetOf(siteBy(call, ask.projectCode)).filter(
      (car) =>
        (!ask.status || statusOf(car) === ask.status) &&
        (!ask.acControlled || car.hasAir) &&
        wordsOf(car.air).includes(name),
    )
    return paged(cars, ask, (car) => row(live(car)))
  },
  getLiftDeviceListStatus({ projectCode, outCode }, call) {
    const wanted = new Set(outCode)
    return fleetOf(siteBy(call, projectCode))
      .filter((car) => wanted.has(car.outCode))
      .map((car) => {
        // live has to run before way, which reads the same car object. A standing car gets no
        // direction, and JSON leaves the undefined field out.
        const { floor, open } = live(car)
        return {
          outCode: car.outCode,
          direction: { 1: 'up', [-1]: 'down' }[way(car)],
          curFloor: String(floor),
          openCmd: open ? 1 : 2,
        }
      })
  },
  getLiftDetailForProperty({ projectCode, outCode }, call) {
    const car = carOf(call, outCode, [siteBy(call, projectCode)])
    const { air, floors, runs, target, floor } = car
    const status = statusOf(car)
    return {
      liftName: air.name,
      outCode,
      status,
      liftFaultCode: faultOf(air)?.code,
      controllable: status === 'normal',
      floors: Array.from({ length: floors }, (_, i) => String(i + 1)),
      properties: [
        { name: 'online', value: status === 'offline' ? 'offline' : 'online' },
        { name: 'hasPerson', value: target === floor ? 'no' : 'yes' },
        { name: 'overLoadSts', value: 'no' },
        { name: 'volts1', value: 'normal' },
        { name: 'runNum', value: String(runs) },
        { name: 'runTime', value: String(Math.round(runs / 40)) },
      ],
    }
  },
  getLiftRealData({ projectCode, outCode }, call) {
    const car = carOf(call, outCode, [siteBy(call, projectCode)])
    return {
      realData: [{ name: 'direction', value: { 1: '1', [-1]: '2' }[way(car)] ?? '0' }],
      acConnected: car.hasAir,
      curFloor: String(car.floor),
      openCmd: car.open ? 1 : 2,
    }
  },
  getLiftLastPlan({ projectCode, outCode }, call) {
    const site = siteBy(call, projectCode)
    // Called only for its refusal when the lift does not exist.
    carOf(call, outCode, [site])
    // From 0 to 13 days. With 5, the last maintenance was 5 days ago and the next is in 10, so the
    // two are 15 days apart.
    const days = Math.floor(chance(outCode, 'plan') * 14)
    return {
      lastMaintenanceTime: dayText(now() - days * DAY, site.zone),
      nextMaintenanceTime: dayText(now() + (15 - days) * DAY, site.zone),
    }
  },
  getLiftArea: ({ addressCode }, call) =>
    (AREAS[addressCode] ?? []).map(([code, en, cn]) => ({ code, name: say(call, en, cn), hasChildren: code in AREAS })),
  liftServiceOrder(order, call) {
    siteBy(call, order.projectCode)
    const needed = [
      'liftName',
      'contactPerson',
      'contactPhone',
      'locationCode',
      'repairType',
      'prepareStartTime',
    ] as const
    if (needed.some((name) => !order[name])) refuse(say(call, 'The order is not complete', '报修单不完整'))
    return true
  },
  callLiftTo({ innerCallFloor, outCode }, call) {
    const car = carOf(call, outCode)
    const floor = Number(innerCallFloor)
    if (statusOf(car) !== 'normal') refuse(say(call, 'This lift cannot be called now', '该电梯暂时无法呼叫'))
    // Rejects fractions, text that is no number, and floors outside 1 to floors, which live could
    // otherwise never reach or would travel to in vain.
    if (!Number.isInteger(floor) || floor < 1 || floor > car.floors)
      refuse(say(call, 'The lift does not stop there', '电梯不停靠该楼层'))
    // Replaces a trip under way. On the floor where the car already stands the door opens at once;
    // otherwise it closes and the first floor passes after TRAVEL.
    car.target = floor
    car.open = car.floor === floor
    car.next = now() + (car.open ? OPEN : TRAVEL)
    return true
  },
})
