import { shallowRef } from 'vue'
import { Undecided, unlessRefused } from '@/api/change'
import { quietly } from '@/api/client'
import { t } from '@/locale'
import { dialogs } from '@/shell/dialogs'
import { listed } from '@/utils/words'

/** An order that nobody has received yet: a new one about the same machines takes its place. */
export interface Waiting {
  /** the names of these machines */
  about: readonly string[]
  /** what it says, in words */
  said: string
}

/** Lets nobody replace the order of somebody else unawares. `read` finds the one that waits now. */
export function useSecondOrder(read: () => Promise<Waiting | undefined>) {
  /** the one that the form says it replaces */
  const known = shallowRef<Waiting>()
  /** what was sent from here, and has perhaps arrived without an answer */
  let sent = ''
  return {
    known,
    /** to be awaited before an order is sent: asks if another one has come since the form was opened */
    async sure(said: string) {
      const now = await quietly(read).catch(unlessRefused)
      if (now && now.said !== sent && now.said !== known.value?.said) {
        const answer = await dialogs.confirm({
          title: t('common.prompt'),
          content: t('repair.meanwhile', { name: listed(now.about), theirs: now.said }),
          cancelText: t('common.back'),
          confirmText: t('repair.replace'),
        })
        known.value = now
        if (answer !== 'confirm') throw new Undecided()
      }
      sent = said
    },
  }
}
