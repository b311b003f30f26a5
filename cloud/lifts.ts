import type { ActionItem } from '../src/api/calls/control'
import type { Lift, LiftStatus } from '../src/api/calls/lift'
import { ABILITIES } from './building/commands'
import { buildingOf, type Unit } from './building/units'
import { chance, dayText, now } from './core/clock'
import { paged, refuse, serve, type Call } from './core/serve'
import { visible, type Site } from './projects'

/** Lifts go up and down by themselves. The air conditioner of each car is a unit of the building like any other. */
interface Car {
  air: Unit
  outCode: string
  status: LiftStatus
  hasAir: boolean
  floors: number
  floor: number
  target: number
  open: boolean
  runs: number
  /** when it does the next thing */
  next: number
  warmth: number
  felt: number
}

const DAY = 86_400_000
const TRAVEL = 1500
const OPEN = 4000
const HOW_MANY = 26

const limit = { min: 16, max: 30, step: 1 }
const only = ['elevator']
const labels = (...rows: [val: string, en: string, cn: string][]) => rows
Object.assign(ABILITIES, {
  acStatus: { only, title: ['Power', '开关机'], labels: labels(['0', 'Off', '关'], ['1', 'On', '开']) },
  acMode: {
    only,
    title: ['Run mode', '运行模式'],
    labels: labels(['3', 'Cool', '制冷'], ['1', 'Heat', '制热'], ['7', 'Fan', '送风']),
  },
  acTempSetting: { only, title: ['Temperature', '设定温度'], more: { unit: '℃', limit } satisfies Partial<ActionItem> },
  acFanSpeedSetting: {
    only,
    title: ['Fan speed', '风速'],
    labels: labels(...['1', '2', '3'].map((n): [string, string, string] => [n, n, `${n}档`])),
  },
  acSterilizationSetting: {
    only,
    title: ['Sterilization', '除菌'],
    labels: labels(['0', 'Off', '关闭'], ['1', 'On', '开启']),
  },
})

const fleets = new WeakMap<object, Car[]>()

function fleetOf(site: Site): Car[] {
  const building = buildingOf(site)
  const known = fleets.get(building)
  if (known) return known
  const made = Array.from({ length: HOW_MANY }, (_, i): Car => {
    const dice = (what: string) => chance(site.id, i, what)
    const status = ({ 4: 'fault', 9: 'offline', 15: 'maintenance' } as Record<number, LiftStatus>)[i] ?? 'normal'
    const floors = 8 + Math.floor(dice('floors') * 24)
    const floor = 1 + Math.floor(dice('floor') * floors)
    const outCode = `${site.code}-L${String(i + 1).padStart(2, '0')}`
    const air: Unit = {
      nid: `n${site.id}-${i + 1}`,
      siteId: site.id,
      name: `${['Lobby', 'North wing', 'South wing', 'Car park', 'Service'][i % 5]} lift ${i + 1}`,
      number: outCode,
      type: { code: 'elevator', name: 'Lift', picture: 'lift-air' },
      groupId: 0,
      systemId: '',
      settings: {
        onOff: status === 'maintenance' ? '0' : '1', // so that a maintained lift is counted as one that rests
        runMode: '1',
        acStatus: dice('on') < 0.7 ? '1' : '0',
        acMode: dice('mode') < 0.6 ? '3' : dice('mode') < 0.8 ? '1' : '7',
        acTempSetting: String(21 + Math.floor(dice('temp') * 6)),
        acFanSpeedSetting: String(1 + Math.floor(dice('fan') * 3)),
        acSterilizationSetting: '0',
      },
      since: now(),
      from: 24,
      offline: status === 'offline',
      fault: status === 'fault' ? { code: 'E32', level: '1', name: 'The door closes too late' } : undefined,
      vip: false,
    }
    const hasAir = i % 8 !== 6
    if (hasAir) building.units.set(air.nid, air)
    const began = now()
    return {
      air,
      outCode,
      status,
      hasAir,
      floors,
      floor,
      target: floor,
      open: false,
      runs: 1200 + i,
      next: began + dice('wait') * 6000,
      warmth: 27,
      felt: began,
    }
  })
  fleets.set(building, made)
  return made
}

/** Lets a car do what it would have done since somebody last looked. */
function live(car: Car): Car {
  const time = now()
  const { acStatus, acMode, acTempSetting } = car.air.settings
  const aim = acStatus === '1' && acMode !== '7' ? Number(acTempSetting) : 28
  car.warmth = aim + (car.warmth - aim) * Math.exp((car.felt - time) / 120_000)
  car.felt = time
  if (car.status !== 'normal') return car
  if (time - car.next > 600_000) car.next = time // nobody counts what happened overnight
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

const way = ({ target, floor, open }: Car) => (open ? 0 : Math.sign(target - floor))
const say = (call: Call, en: string, cn: string) => (call.language === 'cn' ? cn : en)

const siteBy = (call: Call, code: unknown): Site =>
  visible(call).find((site) => site.kind === 'lift' && site.code === code) ??
  refuse(say(call, 'There is no such project', '项目不存在'), 404)

const carOf = (call: Call, outCode: unknown, places = visible(call).filter(({ kind }) => kind === 'lift')): Car =>
  live(
    places.flatMap(fleetOf).find((car) => car.outCode === outCode) ??
      refuse(say(call, 'There is no such lift', '电梯不存在'), 404),
  )

function row(car: Car): Lift {
  const { air, outCode, status, hasAir, floor, open, warmth } = car
  const { acStatus, acMode, acFanSpeedSetting, acTempSetting } = air.settings
  return {
    nid: air.nid,
    outCode,
    name: air.name,
    status,
    liftFaultCode: air.fault?.code,
    curFloor: String(floor),
    openCmd: open ? 1 : 2,
    acConnected: hasAir,
    ...(hasAir && {
      acStatus,
      acMode,
      acFanSpeedSetting,
      acTempSetting,
      acCurTemp: String(Math.round(warmth * 10) / 10),
    }),
  }
}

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
    const cars = fleetOf(siteBy(call, projectCode))
    const many = (status: LiftStatus) => cars.filter((car) => car.status === status).length
    return {
      deviceTotal: cars.length,
      normalTotal: many('normal'),
      maintenanceTotal: many('maintenance'),
      offlineTotal: many('offline'),
      faultTotal: many('fault'),
    }
  },
  getLiftHomeEventList({ projectCode }, call) {
    const list = fleetOf(siteBy(call, projectCode)).flatMap(({ air, status }) =>
      status === 'fault'
        ? [{ dateType: 'fault', content: `${air.name}: ${say(call, air.fault!.name, '关门超时')}` }]
        : status === 'maintenance'
          ? [{ dateType: 'event', content: `${air.name}: ${say(call, 'is being maintained', '正在检修')}` }]
          : [],
    )
    return { total: list.length, list }
  },
  getLiftDeviceList(ask, call) {
    const name = String(ask.name ?? '').toLowerCase()
    const cars = fleetOf(siteBy(call, ask.projectCode)).filter(
      ({ air, outCode, status, hasAir }) =>
        (!ask.status || status === ask.status) &&
        (!ask.acControlled || hasAir) &&
        (air.name.toLowerCase().includes(name) || outCode.toLowerCase().includes(name)),
    )
    return paged(cars, ask, (car) => row(live(car)))
  },
  getLiftDeviceListStatus({ projectCode, outCode }, call) {
    const wanted = new Set(outCode)
    return fleetOf(siteBy(call, projectCode))
      .filter((car) => wanted.has(car.outCode))
      .map((car) => {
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
    const { air, status, floors, runs, target, floor } = carOf(call, outCode, [siteBy(call, projectCode)])
    return {
      liftName: air.name,
      outCode,
      status,
      liftFaultCode: air.fault?.code,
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
    carOf(call, outCode, [site])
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
    if (car.status !== 'normal') refuse(say(call, 'This lift cannot be called now', '该电梯暂时无法呼叫'))
    if (!Number.isInteger(floor) || floor < 1 || floor > car.floors)
      refuse(say(call, 'The lift does not stop there', '电梯不停靠该楼层'))
    car.target = floor
    car.open = car.floor === floor
    car.next = now() + (car.open ? OPEN : TRAVEL)
    return true
  },
})
