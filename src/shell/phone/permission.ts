import { Capacitor } from '@capacitor/core'
import { t } from '@/locale'
import { dialogs } from '../dialogs'
import { toast } from '../notices'
import { android, type Guarded } from './android'
import { openSettings } from './settings'

const texts = {
  call: { why: 'page.device.detail.callPhoneTip2', refused: 'common.noPermssionTip', none: 'common.noPermssionTip' },
  camera: { why: 'page.phone.cameraWhy', refused: 'page.phone.cameraRefused', none: 'page.projectList.noCamera' },
  microphone: {
    why: 'page.phone.microphoneWhy',
    refused: 'page.phone.microphoneRefused',
    none: 'page.chat.noMicrophone',
  },
} as const

/**
 * Asks for the right to something just before it is used. Android's own dialog gives no reason, so ours does first;
 * iPhones and browsers ask by themselves.
 */
export async function mayUse(what: Guarded): Promise<boolean> {
  if (Capacitor.getPlatform() !== 'android') return true
  let { [what]: state } = await android.checkPermissions()
  if (state.startsWith('prompt')) {
    const answer = await dialogs.confirm({
      content: t(texts[what].why),
      cancelText: t('common.notNow'),
      confirmText: t('page.phone.next'),
    })
    if (answer !== 'confirm') return false
    state = (await android.requestPermissions({ permissions: [what] }))[what]
  }
  if (state !== 'granted') await leadToSettings(what)
  return state === 'granted'
}

async function leadToSettings(what: Guarded) {
  const answer = await dialogs.confirm({
    content: t(texts[what].refused),
    cancelText: t('common.notNow'),
    confirmText: t('page.phone.settings'),
  })
  if (answer === 'confirm') openSettings('app')
}

/** Says that the camera or microphone did not work. Whoever has refused it is led to the settings. */
export async function tellUnusable(what: Guarded, error: unknown) {
  const refused = error instanceof DOMException && error.name === 'NotAllowedError'
  if (refused && Capacitor.isNativePlatform()) await leadToSettings(what)
  else toast(t(texts[what].none))
}
