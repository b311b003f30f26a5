import { onScopeDispose, watch } from 'vue'
import { usePage } from '@/shell/page'
import { unitsChanged, unitsChangedAt } from './handover'

/** by then most units have done what they were told */
const MOMENT = 4000

/** After a command to many units: when the page is next seen, and once more if they had no time to obey by then. */
export function whenObeyed(look: () => void) {
  const { shown } = usePage()
  // a page opened right after the command sees them in the middle of it
  let obeyed: number | undefined = unitsChangedAt() + MOMENT
  if (obeyed < Date.now()) obeyed = undefined
  let timer = obeyed && setTimeout(turn, obeyed - Date.now())

  function turn() {
    clearTimeout(timer)
    if (obeyed === undefined || !shown.value) return
    const left = obeyed - Date.now()
    if (left > 0) timer = setTimeout(turn, left)
    else obeyed = undefined
    look()
  }
  unitsChanged.on(() => {
    obeyed = Date.now() + MOMENT
    clearTimeout(timer)
    timer = setTimeout(turn, MOMENT)
  })
  watch(shown, turn)
  onScopeDispose(() => clearTimeout(timer))
}
