import { isHeatPump } from '../../cloud/building/heatPump'
import { statusOf } from '../../cloud/building/units'
import type { Building } from '../../cloud/model/machines'
import { all, route } from '../phone/phone'
import type { Piece } from '../phone/screen'
import { idsIn, type Records } from './records'

const isOn = (piece: Piece) => piece.getAttribute('aria-checked') === 'true'

/** Something that the page in front tells of machines, schedules or shortcuts, and that is otherwise in the cloud. */
export function untrue({ units, main }: Building, records: Records): string | undefined {
  for (const card of all('[data-nid]')) {
    const unit = units.get(card.dataset.nid!)
    if (!unit) return `a machine ${card.dataset.nid} that is not there`
    if (!card.textContent.includes(unit.name)) return `${unit.nid} by another name than "${unit.name}"`
    const power = all('.switch', card)[0]
    // a heat pump that waits is shown as on
    const on = unit.settings[main === 'elevator' ? 'acStatus' : 'onOff'] === '1' || (isHeatPump(unit) && unit.ready)
    if (power && statusOf(unit) !== '0' && isOn(power) !== on)
      return `${unit.name} ${on ? 'off' : 'on'}, which it is not`
  }
  const sort = /shortcuts\/index|(schedule\/(home\/)?index)/.exec(route()!)?.[0].startsWith('sho')
    ? 'shortcut'
    : 'schedule'
  if (!/(shortcuts|schedule|schedule\/home)\/index/.test(route()!)) return undefined
  const names = new Map(
    idsIn(records, sort).map((id) => [JSON.parse(records.get(`${sort} ${id} name`)!) as string, id]),
  )
  for (const piece of all('.switch')) {
    const label = piece.getAttribute('aria-label') ?? ''
    const [, id] = [...names].find(([name]) => label.endsWith(name)) ?? []
    if (!id && sort === 'schedule') return `a ${sort} "${label}" that is not there`
    const on = records.get(`${sort} ${id} ${sort === 'schedule' ? 'on' : 'onOff'}`)
    if (id && isOn(piece) !== ['true', '"ON"'].includes(on!))
      return `"${label}" ${isOn(piece) ? 'on' : 'off'}, which it is not`
  }
  return undefined
}
