/*
 * Works out when each lift is serviced and how far each service has come. No service is stored:
 * all of them follow from car.serviced, a step of fifteen days and the clock, so the same query
 * finds the same ids and hours again. The lists and the task given to whenDue both go through
 * services and statusOf, which keeps the plan and the resting lift in step.
 */
import type { LiftPlanStatus, LiftServiceType } from '../../src/api/calls/lift'
import { whenDue } from '../building/commands'
import type { Words, Site } from '../model/machines'
import { chance, dayText, localText, now } from '../core/clock'
import { paged, say, serve } from '../core/serve'
import { siteByCode } from '../projects'
import { carFor, carsOf, fleetOf, type Car } from './cars'

const HOUR = 3_600_000
const DAY = 24 * HOUR
/** days between two services of a lift */
const EVERY = 15
/**
 * 360 days, not 365, so that a quarter (90) and a half (180) fall on days of service.
 */
const YEAR = 24 * EVERY

const KINDS: Readonly<Record<LiftServiceType, Words>> = {
  halfMonth: ['Half-monthly service', '半月保养'],
  quarter: ['Quarterly service', '季度保养'],
  halfYear: ['Half-yearly service', '半年保养'],
  year: ['Yearly inspection', '年度检验'],
}

interface Service {
  id: string
  car: Car
  type: LiftServiceType
  /**
   * Counted from 1970 in the project's time zone, while from and until are moments in ms.
   */
  day: number
  from: number
  until: number
}

function serviceOn(car: Car, day: number, { zone }: Site): Service {
  // The second remainder is for days before car.serviced: fifteen days earlier gives -15, which
  // becomes 345.
  const since = (((day - car.serviced) % YEAR) + YEAR) % YEAR
  // 180 must be tested before the quarters, as it is a multiple of 90 too. 90 and 270 are left as
  // quarters.
  const type = !since ? 'year' : since === YEAR / 2 ? 'halfYear' : since % (YEAR / 4) ? 'halfMonth' : 'quarter'
  const start = day * DAY - zone * HOUR
  // Drawn from the lift and the day, so a service keeps its hour from call to call.
  const hour = 8 + Math.floor(chance(car.outCode, day) * 8)
  const [from, until] = since ? [hour, hour + 2] : [0, 65] // an inspection takes three days
  return {
    id: `LS${car.air.nid.slice(1)}-${day}`,
    car,
    type,
    day,
    from: start + from * HOUR,
    until: start + until * HOUR,
  }
}

/** The services of a lift on some days, both included. */
function services(car: Car, site: Site, first: number, last: number): Service[] {
  // The first service on or after the first day. With serviced 100, first 110 and last 130 this is
  // 115, and the list holds 115 and 130. A span without a service gives an empty list.
  const next = car.serviced + Math.ceil((first - car.serviced) / EVERY) * EVERY
  return Array.from({ length: Math.max(0, Math.floor((last - next) / EVERY) + 1) }, (_, i) =>
    serviceOn(car, next + i * EVERY, site),
  )
}
const dayOf = (time: number, { zone }: Site) => Math.floor((time + zone * HOUR) / DAY)

const statusOf = ({ from, until }: Service): LiftPlanStatus =>
  now() < from ? 'Pending' : now() < until ? 'InProgress' : 'Completed'

/**
 * The day is already local, so it is written with zone 0; a second shift could change the date.
 */
const textsOf = (service: Service, { zone }: Site) => ({
  annualInspectionDate: dayText(service.day * DAY, 0),
  completedTime: statusOf(service) === 'Completed' ? localText(service.until, zone) : undefined,
})

/** The day that a query names, or `otherwise`. It is kept near that, or one call could ask for endless years. */
const dayIn = (text: unknown, otherwise: number) => {
  const day = Math.floor(Date.parse(`${String(text).slice(0, 10)}T00:00Z`) / DAY)
  // At most 720 days to either side.
  return Number.isNaN(day) ? otherwise : Math.min(Math.max(day, otherwise - 2 * YEAR), otherwise + 2 * YEAR)
}

/** A lift rests while it is serviced. */
whenDue(({ site }) => {
  for (const car of fleetOf(site)) {
    const today = dayOf(now(), site)
    // An inspection begun two days ago still runs today, so the search has to start there.
    const busy = services(car, site, today - 2, today).some((one) => statusOf(one) === 'InProgress')
    car.air.settings.onOff = busy ? '0' : '1'
  }
})

/** What is being done now comes first, then what comes next, then what was done last. */
const rankOf = (one: Service) => ['InProgress', 'Pending', 'Completed'].indexOf(statusOf(one))

serve({
  getLiftPlanList({ projectCode, outCode, startTime, endTime }, call) {
    const site = siteByCode(call, projectCode)
    const cars = outCode ? [carFor(call, outCode, projectCode)] : carsOf(call, projectCode)
    const today = dayOf(now(), site)
    // Without dates, both ends are today.
    return cars
      .flatMap((car) => services(car, site, dayIn(startTime, today), dayIn(endTime, today)))
      .sort((a, b) => a.from - b.from)
      .map((one) => ({
        orderNo: one.id,
        orderCreateName: `${one.car.air.name}: ${say(call, ...KINDS[one.type])}`,
        orderStatus: statusOf(one),
        ...textsOf(one, site),
      }))
  },
  getLiftLastPlan({ projectCode, outCode }, call) {
    const site = siteByCode(call, projectCode)
    const today = dayOf(now(), site)
    // Three days more than one step back: while an inspection runs into its third day, the last
    // completed service is 17 days ago. The list runs by date, so findLast gives the latest and
    // find the earliest.
    const near = services(carFor(call, outCode, projectCode), site, today - EVERY - 3, today + EVERY)
    const last = near.findLast((one) => statusOf(one) === 'Completed')
    const next = near.find((one) => statusOf(one) === 'Pending')
    return {
      lastMaintenanceTime: last && textsOf(last, site).annualInspectionDate,
      nextMaintenanceTime: next && textsOf(next, site).annualInspectionDate,
    }
  },
  getLiftProgressList({ projectCode, liftName, startTime, endTime, ...paging }, call) {
    const site = siteByCode(call, projectCode)
    const today = dayOf(now(), site)
    const name = String(liftName ?? '').toLowerCase()
    const first = dayIn(startTime, today - 60)
    const last = dayIn(endTime, Math.max(today, first) + 366) // without an end, each lift's next yearly inspection is there
    // Times are compared only within one rank: completed services run backwards from the latest,
    // the others forwards from the earliest.
    const found = carsOf(call, projectCode)
      .filter(({ air }) => air.name.toLowerCase().includes(name))
      .flatMap((car) => services(car, site, first, last))
      .sort((a, b) => rankOf(a) - rankOf(b) || (rankOf(a) > 1 ? b.from - a.from : a.from - b.from))
    return paged(found, paging, (one) => ({
      id: one.id,
      liftName: one.car.air.name,
      orderStatus: statusOf(one),
      orderType: one.type,
      ...textsOf(one, site),
    }))
  },
})
