/*
 * Runs small made-up properties through the grouping and the collected group, then compares order,
 * text and look of the rows. The two helpers fill in what a case leaves out.
 */
import { expect, it } from 'vitest'
import { getCollectGroup, sortDataByGroup, type DeviceProperty } from './properties'

const group = (en: string, seqId = 0, grpSeqId = 0, val = '1') => ({ desc: { en, cn: en }, seqId, grpSeqId, val })
const property = (name: string, more: Partial<DeviceProperty>): DeviceProperty => ({
  title: { en: name },
  value: 1,
  ...more,
})

// Water is met first but has group order 2, so Power with 1 leads; within Water, 3 puts early
// before late with 9.
it('puts properties into their groups, both in the order of the cloud', () => {
  const groups = sortDataByGroup([
    property('late', { group: [group('Water', 9, 2), group('Power', 1, 1)] }),
    property('hidden', { group: [group('NA')] }),
    property('loose', {}),
    property('early', { group: [group('Water', 3, 2)] }),
  ])
  expect(groups.map((one) => [one.groupName.en, one.groupPropertys.map((row) => row.title.en)])).toEqual([
    ['Power', ['late']],
    ['Water', ['early', 'late']],
  ])
  expect(sortDataByGroup(undefined)).toEqual([])
})

// Enum values match strictly: 1 finds its text, while '1' finds none and is shown as it is.
it.each([
  [{ value: 7, unit: '℃' }, '7℃'],
  [{ value: 0, unit: '℃' }, '-℃'],
  [{ value: undefined }, '-'],
  [{ type: 'enum', value: 1, propertyEnums: [{ val: 1, desc: { en: 'On' } }] }, 'On'],
  [{ type: 'enum', value: '1', propertyEnums: [{ val: 1, desc: { en: 'On' } }] }, '1'],
])('shows %j as %s', (given, text) => {
  expect(getCollectGroup([property('x', given)]).groupPropertys[0]!.content.en).toBe(text)
})

it.each([
  ['1', 'fault'],
  [0, 'normal'],
  [2, ''],
])('marks the fault state %j as "%s"', (value, look) => {
  const [faults] = sortDataByGroup([property('x', { value, group: [group('Faults', 0, 0, '101')] })])
  expect(faults!.groupPropertys[0]!.class).toBe(look)
})
