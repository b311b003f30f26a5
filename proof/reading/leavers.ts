import { top } from '@/shell/stack'
import { one, overlay } from '../phone/phone'
import { chosen } from './seen'

/** Notices when a page shows fewer units as chosen, though nobody has tapped there. */
export function leavers() {
  const known = new Map<number, number>()
  return {
    /** the user has done something on the page in front */
    keep() {
      const page = top()?.id
      if (page === undefined) return
      if (one('[data-chosen]')) known.set(page, chosen().count)
      else known.delete(page)
    },
    /** who has dropped out since, and whether the page says so */
    look() {
      const before = known.get(top()?.id ?? -1)
      if (!before || overlay() || !one('.select-all') || one('.select-all')!.querySelector('.spin')) return undefined
      const units = before - chosen().count
      return units > 0 ? { units, said: !!one('.missed') } : undefined
    },
    /** the ticks of this page may have changed by a tap */
    forget: (page?: number) => void known.delete(page ?? -1),
  }
}
