/*
 * Builds the labelled rows about a unit's installation from one fixed table, whose order is that
 * on the page. Two type codes and the link to a system decide which conditional rows stay; the
 * values come from `params`.
 */
import type { IndoorUnitDetail, UnitParams } from '@/api/calls/devices'
import type { TextKey } from '@/locale/keys'

const HRV = '13'
const DX = '26'

/** What the page says about a unit's installation; the rows depend on its type. */
export function paramRows(unit: IndoorUnitDetail, params: UnitParams): { label: TextKey; value: string }[] {
  // This type is read from `unit`, the other one below from `params`; both are compared as
  // strings.
  const dx = unit.indoorType === DX
  const related = dx && unit.isRelatedDxSystem
  const hrv = params.indoorType === HRV
  // Label, field and an optional condition. `indoorHorses` stands here twice under different
  // labels, with conditions that exclude each other.
  const rows: [TextKey, keyof UnitParams, boolean?][] = [
    ['page.device.edit.group', 'groupName'],
    ['page.device.edit.outdoorName', 'outdoorName'],
    ['page.device.edit.outdoorSn', 'outdoorSn'],
    ['page.device.edit.gatewaySn', 'gatewaySn'],
    ['page.device.edit.sn', 'sn'],
    ['page.device.edit.sysSn', 'sysSn'],
    ['page.device.edit.relateDeviceCode', 'relateDeviceCode', related],
    [dx ? 'page.heatpump.deviceLocation' : 'page.device.edit.address', 'address'],
    ['page.device.edit.indoorTypeName', 'indoorTypeName'],
    ['page.device.edit.indoorRunningHorses', 'indoorHorses', !dx && !hrv],
    ['page.device.edit.airVolumePlate', 'airVolumePlate', !dx && hrv],
    ['page.device.edit.indoorHorses', 'indoorHorses', dx],
    ['page.device.edit.lineControl', 'lineControl'],
    ['page.device.edit.registerTime', 'prjRegisterTime'],
    ['page.device.edit.relateSystemIndoorHorses', 'relateSystemIndoorHorses', related],
  ]
  // A row without a condition is shown, and an empty value becomes a dash instead of hiding its
  // row.
  return rows.filter(([, , shown = true]) => shown).map(([label, field]) => ({ label, value: params[field] || '—' }))
}
