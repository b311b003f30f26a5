import { ref } from 'vue'
import { quietly } from '@/api/client'
import { namesOf } from '@/features/control/send'
import { t } from '@/locale'
import { loading, toast } from '@/shell/notices'
import { onHold } from '@/shell/page'
import { same } from '@/utils/same'
import type { List } from './sight'
import { byId, type Choosable, type Ticks, type Unit } from './ticks'

/** ms that a question about chosen units waits for their latest state */
const LIMIT = 3000

/** The look at ticked units before they are commanded: others may have switched, renamed or deleted them. */
export function useLook<R extends Unit, F extends object>(
  list: List<R, F>,
  { selectable, read }: Choosable<R, F>,
  ticks: Ticks<R, F>,
) {
  const looking = ref(false)
  const chosen = () => [...ticks.units.value.values()].filter(selectable)

  /** Nothing may be tapped meanwhile: what comes next is about this choice. */
  async function readAgain(units: readonly R[], sure: boolean) {
    looking.value = true
    const done = loading()
    try {
      return byId(await (sure ? read(units) : quietly(() => read(units), LIMIT).catch(() => units)))
    } finally {
      looking.value = false
      done()
    }
  }

  return {
    /** whether somebody has left the page while it looked */
    left: onHold(() => looking.value),
    /**
     * What no longer exists is no longer chosen. Records that are as new as the list will do if no answer comes soon,
     * unless it has to be `sure`.
     */
    async look(sure = ticks.inDoubt()) {
      const old = [...ticks.units.value.values()]
      if (!old.length || (!sure && ticks.areNew())) return
      const now = await readAgain(old, sure)
      // the cards say the same as the question that comes next
      for (const row of list.rows) if (now.has(row.nid) && !same(now.get(row.nid), row)) list.replace(now.get(row.nid)!)
      const before = chosen()
      ticks.renew([...now.values()])
      const gone = old.filter(({ nid }) => !now.has(nid))
      ticks.take(gone.map(({ nid }) => nid))
      ticks.miss(gone, true)
      const still = byId(chosen())
      const lost = before.filter(({ nid }) => !still.has(nid))
      if (lost.length) toast(t('control.leftOut', { units: namesOf(lost) }))
    },
  }
}
