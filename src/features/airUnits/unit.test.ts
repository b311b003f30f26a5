/*
 * Checks what is read from a unit's record: figures, mode, tag and whether it takes commands. Each
 * case changes a few fields of one healthy, running unit, so the outcome can be traced to these.
 */
import { expect, test } from 'vitest'
import type { IndoorUnit } from '@/api/calls/devices'
import { figuresOf, isSaving, isSwitchable, modeOf, tagOf } from './unit'

const unit = (more: Partial<IndoorUnit> = {}): IndoorUnit => ({
  nid: '1',
  name: 'Lobby',
  deviceNo: 'A1',
  status: '1',
  controllable: true,
  indoorType: '1',
  runMode: { value: '2' },
  onOff: { value: '1' },
  tempSetting: { value: 24 },
  roomTemp: { value: 25.25 },
  enableEconomic: 1,
  ...more,
})
/**
 * Joins each pair as "set|room", with a space before the humidity of a DX unit. An offline unit
 * has no room value, which prints as "undefined".
 */
const shown = (more?: Partial<IndoorUnit>) =>
  figuresOf(unit(more))
    .map(({ set, room }) => `${set}|${room}`)
    .join(' ')

// 25.25 is rounded to 25.3, and a measured 0 is a real value. Readings outside their range, such
// as 120 degrees or 101 percent, become dashes. The set value is also hidden when the unit is off,
// in fan mode (1) or of the fresh-air type (13).
test.each([
  [{}, '24.0|25.3'],
  [{ status: '0' }, '--|undefined'],
  [{ onOff: { value: '0' }, status: '3' }, '--|25.3'],
  [{ runMode: { value: 1 } }, '--|25.3'],
  [{ indoorType: '13' }, '--|25.3'],
  [{ roomTemp: { value: 120 } }, '24.0|--'],
  [{ tempSetting: undefined, roomTemp: { value: 0 } }, '--|0.0'],
  [
    { indoorType: '26', t1Temp: { value: 21 }, dehumiditySetting: { value: 55 }, humidity: { value: 101 } },
    '24.0|21.0 55|--',
  ],
])('the figures of %o', (more, result) => expect(shown(more)).toBe(result))

// Mode 1 is wind for ordinary units but cool for type 13. Status 3 hides both the mode and the
// saving sign, though `enableEconomic` is still 1.
test('a fresh-air unit counts its modes differently; a resting unit shows none', () => {
  expect(modeOf(unit({ runMode: { value: 1 } }))?.look).toBe('wind')
  expect(modeOf(unit({ runMode: { value: 1 }, indoorType: '13' }))?.look).toBe('cool')
  expect(modeOf(unit({ status: '3' }))).toBeUndefined()
  expect(isSaving(unit({ status: '3' }))).toBe(false)
})

test('the tag says why a unit is silent before it says what is wrong with it', () => {
  // Level 4 alone would give a warning, so these cases also prove the order: offline first, then
  // fault, then warning.
  const error = { errorCode: { value: 'E1' }, errorCodeLevel: '4' }
  expect(tagOf(unit({ ...error, status: '0' }))).toEqual({ look: 'gone', code: '' })
  expect(tagOf(unit({ ...error, status: '2' }))).toEqual({ look: 'fault', code: 'E1' })
  expect(tagOf(unit({ ...error, status: '2', backupLeftTime: '6' }))).toMatchObject({ standby: '6' })
  expect(tagOf(unit(error))).toEqual({ look: 'warn', code: 'E1' })
  expect(tagOf(unit())).toBeUndefined()
})

test('a faulty unit can still be commanded', () => expect(isSwitchable(unit({ status: '2' }))).toBe(true))
// Each case breaks one condition of `isSwitchable` and leaves the others met, so each is shown to
// suffice.
test.each([{ status: '0' }, { controllable: false }, { isSlaveSystemDxIndoor: true }])('%o takes no command', (more) =>
  expect(isSwitchable(unit(more))).toBe(false),
)
