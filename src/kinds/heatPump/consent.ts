import { mayCollect } from '@/api/usage'
import { t } from '@/locale'
import { dialogs } from '@/shell/dialogs'
import { device } from '@/shell/phone/device'

/**
 * Asks once whether it may be counted what is used; only Android phones are asked. What is read of the phone for it needs
 * no permission of its own.
 */
export async function askToCollect(): Promise<void> {
  if (mayCollect.get()) return
  const { system } = await device()
  if (system === 'ios') mayCollect.set('1')
  if (system !== 'android') return
  const answer = await dialogs.confirm({
    title: t('permissionPhoneTip'),
    content: t('permissionPhoneTip2'),
    confirmText: t('common.agree'),
  })
  mayCollect.set(answer === 'confirm' ? '1' : '2')
}
