/*
 * Answers the calls that count lifts, list them, show one and send one to a floor. The cars are
 * shared objects that cars.ts keeps for each site: carsOf hands them over as they last stood, and
 * upToDate moves them on in place to the present. Status does not depend on where a car stands, so
 * counting and filtering work on unmoved cars, and a car is moved on just before its floor or door
 * is read. What callLiftTo writes into a car is what later calls read.
 */
import type { Lift, LiftStatus } from '../../src/api/calls/lift'
import { faultOf, tenths, warmthOf, wordsOf } from '../building/units'
import { now } from '../core/clock'
import { paged, refuse, say, serve } from '../core/serve'
import { carFor, carsOf, OPEN, statusOf, TRAVEL, upToDate, type Car } from './cars'

/**
 * A car on floor 3 with target 7 gives 1, with target 1 it gives -1. 0 means that it stands.
 */
const way = ({ target, floor, open }: Car) => (open ? 0 : Math.sign(target - floor))

/**
 * The car must be up to date already, as this only reads it. Without an air conditioner the spread
 * of false adds nothing, so those fields are absent from the row.
 */
function row(car: Car): Lift {
  const { air, outCode, hasAir, floor, open } = car
  const { acStatus, acMode, acFanSpeedSetting, acTempSetting } = air.settings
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

serve({
  queryLiftDeviceStatus({ projectCode }, call) {
    const cars = carsOf(call, projectCode)
    // statusOf gives one of four statuses, so the four counts add up to deviceTotal.
    const many = (status: LiftStatus) => cars.filter((car) => statusOf(car) === status).length
    return {
      deviceTotal: cars.length,
      normalTotal: many('normal'),
      maintenanceTotal: many('maintenance'),
      offlineTotal: many('offline'),
      faultTotal: many('fault'),
    }
  },
  getLiftDeviceList(ask, call) {
    const name = String(ask.name ?? '').toLowerCase()
    const cars = carsOf(call, ask.projectCode).filter(
      (car) =>
        (!ask.status || statusOf(car) === ask.status) &&
        (!ask.acControlled || car.hasAir) &&
        wordsOf(car.air).includes(name),
    )
    return paged(cars, ask, (car) => row(upToDate(car)))
  },
  getLiftDeviceListStatus({ projectCode, outCode }, call) {
    // One code, a list of codes or none at all become one flat list. None gives an empty set and
    // so an empty answer.
    const wanted = new Set([outCode ?? []].flat())
    return carsOf(call, projectCode)
      .filter((car) => wanted.has(car.outCode))
      .map((car) => {
        // This changes the car itself, so way(car) below sees the same moment. For 0 the lookup
        // has no entry and direction is undefined.
        const { floor, open } = upToDate(car)
        return {
          outCode: car.outCode,
          direction: { 1: 'up', [-1]: 'down' }[way(car)],
          curFloor: String(floor),
          openCmd: open ? 1 : 2,
        }
      })
  },
  getLiftDetailForProperty({ projectCode, outCode }, call) {
    const car = carFor(call, outCode, projectCode)
    const { air, floors, runs, target, floor } = car
    const status = statusOf(car)
    // controllable follows the same rule by which callLiftTo refuses. A car on its way counts as
    // carrying somebody, and 1200 runs give a runTime of 30.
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
    const car = carFor(call, outCode, projectCode)
    return {
      realData: [{ name: 'direction', value: { 1: '1', [-1]: '2' }[way(car)] ?? '0' }],
      acConnected: car.hasAir,
      curFloor: String(car.floor),
      openCmd: car.open ? 1 : 2,
    }
  },
  callLiftTo({ innerCallFloor, outCode }, call) {
    // No project comes with this call, so the code is looked up in all projects with lifts that
    // the caller sees.
    const car = carFor(call, outCode)
    const floor = Number(innerCallFloor)
    if (statusOf(car) !== 'normal') refuse(say(call, 'This lift cannot be called now', '该电梯暂时无法呼叫'))
    // Text that is no number became NaN, which fails the test for an integer.
    if (!Number.isInteger(floor) || floor < 1 || floor > car.floors)
      refuse(say(call, 'The lift does not stop there', '电梯不停靠该楼层'))
    // The order matters: open follows from the floor, and next from open. A car on floor 3 called
    // to 5 is on 4 after 1500 ms and opens on 5 after 3000 ms, while a call to 3 opens it at once
    // for 4000 ms. Setting next anew drops whatever rest the car had left.
    car.target = floor
    car.open = car.floor === floor
    car.next = now() + (car.open ? OPEN : TRAVEL)
    return true
  },
})
