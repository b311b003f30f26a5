/*
 * Follows suggestions from the cloud's answer through the common rows to what carries them out: a
 * daily schedule for switching off, or a pair of lock settings for temperatures. The length of a
 * schedule's name is checked apart from that.
 */
import { expect, it } from 'vitest'
import { fitsName, fromTemperatures, fromTimes, switchOffSchedule, temperatureLock } from './suggestions'

/**
 * Id, serial number and name all derive from `nid`, so a mixed-up field shows in the result.
 */
const unit = (nid: string) => ({ id: nid, nid, sn: `s${nid}`, name: `Room ${nid}` })

it('switches exactly the units of a suggestion off, every day from today on', () => {
  const [row] = fromTimes([{ id: '7', offTime: '08:05:00', offIndoorList: [unit('a'), unit('b')], offSave: 12 }])
  // Three years after 2024-02-29 is 2027-02-28, and the last day is the one before: 2027-02-27.
  const form = switchOffSchedule(row!, { name: 'Night ', years: 3, projectId: '1', today: '2024-02-29' })
  expect(form).toMatchObject({
    name: 'Night 08:05',
    startDate: '2024-02-29',
    endDate: '2027-02-27',
    scheduleRule: '0 0 0 ? * 1,2,3,4,5,6,7',
    isAll: 0,
    forgetSmartSchId: '7',
  })
  // The hour stays text and keeps its zero, while the minute passes through `Number`: "08:05"
  // gives "5 08" in the rule.
  expect(form.taskInstructList).toEqual([
    expect.objectContaining({
      deviceNids: ['a', 'b'],
      deviceSns: ['sa', 'sb'],
      runTime: '08:05',
      scheduleRule: '0 5 08 ? * 1,2,3,4,5,6,7',
      propertyList: [{ name: 'onOff', value: '0' }],
    }),
  ])
})

it('locks heating from above and cooling from below', () => {
  const rows = fromTemperatures({
    heatList: [{ heatTemp: 22, heatIndoorList: [unit('a')], heatSave: 1 }],
    coldList: [{ coldTemp: 26, coldIndoorList: [unit('b')], coldSave: 1 }],
  })
  expect(rows.map(temperatureLock)).toEqual([
    [
      { name: 'isLockHeatingTempUpper', value: '1' },
      { name: 'lockHeatingTempUpperLimit', value: 22 },
    ],
    [
      { name: 'isLockCoolingTempLower', value: '1' },
      { name: 'lockCoolingTempLowerLimit', value: 26 },
    ],
  ])
})

it('leaves room for the time in a name', () => {
  // Of 30 places the time takes five, so 25 letters fit and 26 don't; a blank name is refused
  // whatever its length.
  expect([fitsName('智能日程-定时关机'), fitsName('x'.repeat(25)), fitsName('x'.repeat(26)), fitsName(' ')]).toEqual([
    true,
    true,
    false,
    false,
  ])
})
