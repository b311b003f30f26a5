import { debugging } from '@/components/debugging'
import { t } from '@/locale'
import { toast } from '@/shell/notices'

const TAPS = 10
const GAP = 500

/** Gives a handler for taps: ten quick ones switch the log of the pages on or off. */
export function useLogSwitch() {
  let taps = 0
  let last = 0
  return () => {
    const now = Date.now()
    taps = now - last < GAP ? taps + 1 : 1
    last = now
    if (taps < TAPS) return
    taps = 0
    debugging.value = !debugging.value
    toast(t(debugging.value ? 'page.user.about.debugOn' : 'page.user.about.debugOff'))
  }
}
