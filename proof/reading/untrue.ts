import { isHeatPump } from '../../cloud/building/heatPump'
import { statusOf } from '../../cloud/building/units'
import type { Building } from '../../cloud/model/machines'
import { all, route } from '../phone/phone'
import type { Piece } from '../phone/screen'
import { idsIn, nameOf, type Records } from './records'

const isOn = (piece: Piece) => piece.getAttribute('aria-checked') === 'true'

/** Something that the cards in front tell of machines, or of this one, and that is otherwise. */
export function untrueCard({ units, main }: Building, nid?: string): string | undefined {
  for (const card of all('[data-nid]').filter(({ dataset }) => !nid || dataset.nid === nid)) {
    const unit = units.get(card.dataset.nid!)
    if (!unit) return `a machine ${card.dataset.nid} that is not there`
    if (!card.textContent.includes(unit.name)) return `${unit.nid} by another name than "${unit.name}"`
    const power = all('.switch', card)[0]
    // a heat pump that waits is shown as on
    const on = unit.settings[main === 'elevator' ? 'acStatus' : 'onOff'] === '1' || (isHeatPump(unit) && unit.ready)
    if (power && statusOf(unit) !== '0' && isOn(power) !== on)
      return `${unit.name} ${on ? 'off' : 'on'}, which it is not`
  }
  return undefined
}

/** Something that the page in front tells of machines, schedules or shortcuts, and that is otherwise in the cloud. */
export function untrue(building: Building, records: Records): string | undefined {
  const lie = untrueCard(building)
  if (lie) return lie
  const [, sort] = /(schedule|shortcut)s?(?:\/home)?\/index$/.exec(route()!) ?? []
  if (!sort) return undefined
  const these = idsIn(records, sort).map((id) => `${sort} ${id}`)
  for (const piece of all('.switch')) {
    const label = piece.getAttribute('aria-label') ?? ''
    const record = these.find((one) => label.endsWith(nameOf(records, one)))
    if (!record && sort === 'schedule') return `a schedule "${label}" that is not there`
    const on = ['true', '"ON"'].includes(records.get(`${record} ${sort === 'schedule' ? 'on' : 'onOff'}`)!)
    if (record && isOn(piece) !== on) return `"${label}" ${on ? 'off' : 'on'}, which it is not`
  }
  return undefined
}
