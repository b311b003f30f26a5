import { mayCollect } from '@/api/usage'
import { t } from '@/locale'
import { dialogs } from '@/shell/dialogs'
import { device } from '@/shell/phone/device'

/**
 * Asks once whether the app may collect usage statistics. On an iPhone it does so unasked. The phone itself has no
 * permission to give for it, whatever the text says.
 */
export async function askToCollect(): Promise<void> {
  if (mayCollect.get()) return
  const { system } = await device()
  if (system === 'ios') mayCollect.set('1')
  if (system !== 'android') return
  const answer = await dialogs.confirm({
    sudden: true,
    title: t('permissionPhoneTip'),
    content: t('permissionPhoneTip2'),
    cancelText: t('common.notNow'),
    confirmText: t('common.agree'),
  })
  mayCollect.set(answer === 'confirm' ? '1' : '2')
}
