/*
 * Checks how `criteria` translates locks and picked groups, including ids that arrive as negative
 * numbers or strings.
 */
import { expect, test } from 'vitest'
import { criteria, emptyFilter } from './airUnits'

test('locks and groups become what the cloud asks for', () => {
  const asked = criteria('indoor', {
    ...emptyFilter,
    locks: ['none', 'lockMode-3', 'lockOn', ''],
    groups: [
      { name: 'A', ids: [-1, 7] },
      { name: 'B', ids: ['-12'] },
    ],
  })
  // "none" asks for all 8 locks with value 0, the next two add one each, and the empty name is
  // dropped: 8 + 1 + 1 = 10.
  expect(asked.esSearchReq).toHaveLength(10)
  expect(asked.esSearchReq!.slice(-2)).toEqual([
    { esSearchReqName: 'lockMode', esSearchReqValue: '3' },
    { esSearchReqName: 'lockOn', esSearchReqValue: '1' },
  ])
  expect(asked.groupQries).toEqual([
    { groupId: '1', ungrouped: true },
    { groupId: '7', ungrouped: false },
    { groupId: '12', ungrouped: true },
  ])
  expect(asked.unGroupDevice).toBe(true)
  expect(criteria('indoor', emptyFilter).unGroupDevice).toBe(false)
})
