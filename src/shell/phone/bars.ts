import { Capacitor, SystemBars, SystemBarType } from '@capacitor/core'
import { onScopeDispose } from 'vue'
import { onPageHide, onPageShow } from '../page'

/** Takes the phone's status bar away as long as the page is shown. */
export function withoutStatusBar() {
  if (!Capacitor.isNativePlatform()) return
  const bar = SystemBarType.StatusBar
  const back = () => void SystemBars.show({ bar })
  onPageShow(() => void SystemBars.hide({ bar }))
  onPageHide(back)
  onScopeDispose(back)
}
