import { shallowRef } from 'vue'
import { Undecided, unlessRefused } from '@/api/change'
import { quietly } from '@/api/client'
import { t } from '@/locale'
import { dialogs } from '@/shell/dialogs'
import { listed } from '@/utils/words'

/** An open order. As long as nobody has received it, a new one about the same machines takes its place. */
export interface OpenOrder {
  /** the names of these machines */
  about: readonly string[]
  /** what it says, in words */
  said: string
  /** somebody works on it: a new one comes on top of it */
  taken?: boolean
}

/** Lets nobody replace or repeat the order of somebody else unawares. `read` finds the one that is open now. */
export function useSecondOrder(read: () => Promise<OpenOrder | undefined>) {
  /** the one that the form speaks of */
  const known = shallowRef<OpenOrder>()
  /** what was sent from here, and has perhaps arrived without an answer */
  let sent = ''
  return {
    known,
    /** to be awaited before an order is sent: asks if another one has come since the form was opened */
    async sure(said: string) {
      const now = await quietly(read).catch(unlessRefused)
      const told = now?.said === known.value?.said && now?.taken === known.value?.taken
      if (now && now.said !== sent && !told) {
        const answer = await dialogs.confirm({
          title: t('common.prompt'),
          content: t(now.taken ? 'repair.taken' : 'repair.meanwhile', { name: listed(now.about), theirs: now.said }),
          cancelText: t('common.back'),
          confirmText: t(now.taken ? 'page.repair.submitBtn' : 'repair.replace'),
        })
        known.value = now
        if (answer !== 'confirm') throw new Undecided()
      }
      sent = said
    },
  }
}
