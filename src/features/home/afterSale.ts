import { api } from '@/api/client'
import { t } from '@/locale'
import { dialogs } from '@/shell/dialogs'
import { open, top } from '@/shell/stack'
import type { Project } from '@/store/keys'
import { session } from '@/store/session'

let asking = false

/** Recommends the after-sales assistant, which tells the maker's service of faults, until the user has decided. */
export async function offerAfterSale({ code: projectCode }: Project): Promise<void> {
  if (asking || !session.manages.value) return
  asking = true
  const home = top()
  try {
    const { data } = await api.getAfterSaleServiceHelperStatus({ projectCode })
    if (data?.status !== 0 || !data.needRemind) return
    if (top() !== home) return // the user went on: it can wait until the home opens again
    const answer = await dialogs.confirm({
      sudden: true,
      title: t('common.prompt'),
      content: t('page.guide.helper.message1'),
      confirmText: t('page.guide.helper.message3'),
      cancelText: t('page.guide.helper.message2'),
    })
    if (answer === 'confirm') open('pages/user/afterSaleHelper/confirmPage/index', { mode: 'open' })
    // if this fails, it is recommended once more
    if (answer === 'cancel') api.setRemindStatus({ projectCode, needRemind: '0' }).catch(() => undefined)
  } catch {
    // nothing is asked this time
  } finally {
    asking = false
  }
}
