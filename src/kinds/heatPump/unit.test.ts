/*
 * Checks how the fields of a heat pump record combine into what may be commanded and what a card
 * shows. Every case changes a few fields of `running`, a heating unit at work without a fault.
 */
import { expect, it } from 'vitest'
import type { HeatPumpUnit } from '@/api/calls/heatPump'
import { figuresOf, isBlocked, isSelectable, isStandby, modeOf, tagOf } from './unit'

const running = {
  status: 1,
  onOff: '1',
  runMode: '3',
  modeSetting: '3',
  tempSetting: 45,
  errorCode: '',
  masterType: 'heatingUnit',
  isMasterControl: true,
} as HeatPumpUnit
const unit = (more: Partial<HeatPumpUnit>) => ({ ...running, ...more })

const waiting: Partial<HeatPumpUnit> = { status: 3, onOff: '0', standby: true }
// Blocked and selectable are not opposites: a unit out of service or run on site is neither. Nor
// does a fault hide the figure, since `figuresOf` is called without `choosing`; only a unit at
// rest shows "--".
it.each<[what: string, given: Partial<HeatPumpUnit>, blocked: boolean, selectable: boolean, figure: string]>([
  ['runs', {}, false, true, '45.0'],
  ['is off', { status: 3, onOff: '0' }, false, true, '--'],
  ['stands by', waiting, false, true, '45.0'],
  ['is offline', { status: 0 }, true, false, '--'],
  ['works on with a harmless fault', { status: 2, errorCode: '1E5' }, false, true, '45.0'],
  ['has a fault whose code is only alike', { status: 2, errorCode: '1e5' }, true, false, '45.0'],
  ['has a fault without a code', { status: 2 }, true, false, '45.0'],
  ['is out of service', { isStopRunning: true }, false, false, '--'],
  ['is run on site', { isMasterControl: false }, false, false, '45.0'],
])('reads a unit that %s', (_, given, blocked, selectable, figure) => {
  const one = unit(given)
  expect([isBlocked(one), isSelectable(one), figuresOf(one)[0]!.value]).toEqual([blocked, selectable, figure])
})

it('tells standing by from being off', () => {
  expect(isStandby(unit(waiting))).toBe(true)
  // Mode "0" rules out standby even while the `standby` flag is set.
  expect(isStandby(unit({ ...waiting, runMode: '0' }))).toBe(false)
  expect([modeOf(unit(waiting))?.look, modeOf(unit({ status: 3, onOff: '0' }))]).toEqual(['heat', undefined])
})

it('names the mode of a unit that works on in spite of a fault', () => {
  const modes = ['E6', 'E8'].map((errorCode) => modeOf(unit({ status: 2, errorCode }))?.look)
  // E6 is among the harmless codes, so the mode stays; E8 is not, so the unit is blocked and has
  // none.
  expect(modes).toEqual(['heat', undefined])
})

it('says why a unit is silent before anything else', () => {
  // Being offline is tested first, so the fault code E8 does not matter here.
  expect(tagOf(unit({ status: 0, errorCode: 'E8' }))?.look).toBe('gone')
  expect(tagOf(unit({ status: 2, errorCode: 'E8' }))).toMatchObject({ look: 'fault', code: 'E8' })
  expect(tagOf(unit({ errorCode: 'Pb', errorCodeLevel: '4' }))?.look).toBe('warn')
})
