import { expect, it } from 'vitest'
import { canSwitch, isWorking, stateOf, type HeatPumpUnit } from './unit'

const unit = (more: Partial<HeatPumpUnit>): HeatPumpUnit => ({
  sysId: '1',
  nid: '1',
  name: 'A',
  status: '1',
  onOff: '1',
  ...more,
})

it.each([
  [{ status: '0', onOffDesc: '3' }, 'switchingOn'], // even offline
  [{ status: '0', errorCode: 'E6' }, 'offline'],
  [{ status: '3', onOff: '0' }, 'off'],
  [{ status: '2', errorCode: 'E6' }, 'running'],
  [{ status: '2', errorCode: 'E1' }, 'stopped'],
])('reads %j as %s', (given, state) => expect(stateOf(unit(given))).toBe(state))

it('lets a unit with a harmless code be switched, and no other faulty one', () => {
  expect([isWorking(unit({ errorCode: '2E5' })), canSwitch(unit({ status: '2', errorCode: '2E5' }))]).toEqual([
    true,
    true,
  ])
  expect([isWorking(unit({ errorCode: 'E1' })), canSwitch(unit({ status: '2', errorCode: 'E1' }))]).toEqual([
    false,
    false,
  ])
})
