/*
 * Checks which rows `paramRows` adds for each type of unit. Rows that every type has are filtered
 * out first, so the expected lists hold just the differences, by the last part of their label.
 */
import { expect, it } from 'vitest'
import type { IndoorUnitDetail } from '@/api/calls/devices'
import { paramRows } from './params'

const params = { indoorHorses: '2 HP', airVolumePlate: '800', address: '7', relateDeviceCode: 'A1' }
it.each([
  ['an ordinary unit', '1', '1', false, ['address', 'indoorRunningHorses']],
  ['a fresh-air unit', '13', '13', false, ['address', 'airVolumePlate']],
  ['a DX unit', '26', '26', false, ['deviceLocation', 'indoorHorses']],
  [
    'a DX unit in a system',
    '26',
    '26',
    true,
    ['relateDeviceCode', 'deviceLocation', 'indoorHorses', 'relateSystemIndoorHorses'],
  ],
])('tells of %s what belongs to its type', (_, unitType, indoorType, isRelatedDxSystem, told) => {
  // The type goes into both arguments, because one check reads it from the unit and another from
  // the parameters.
  const unit = { indoorType: unitType, isRelatedDxSystem } as IndoorUnitDetail
  const always = /\.(group|outdoorName|outdoorSn|gatewaySn|sn|sysSn|indoorTypeName|lineControl|registerTime)$/
  const rows = paramRows(unit, { ...params, indoorType })
  expect(rows.filter(({ label }) => !always.test(label)).map(({ label }) => label.split('.').pop())).toEqual(told)
  // `params` has no `groupName`, so the first row shows the dash.
  expect(rows[0]!.value).toBe('—')
})
