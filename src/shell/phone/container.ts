import { App } from '@capacitor/app'
import { Capacitor, SystemBars, SystemBarsStyle } from '@capacitor/core'
import { watch } from 'vue'
import { depth } from '../layers'
import { homeBeneath } from '../stack'
import { colour, setTheme, theme } from '../theme'
import { android } from './android'
import { offerCamera } from './camera'

/** Does what a browser does by itself and a packed app does not: colours the phone's bars, hears the back key. */
export function startContainer() {
  const isAndroid = Capacitor.getPlatform() === 'android'
  watch(
    theme,
    (name) => {
      void SystemBars.setStyle({ style: name === 'dark' ? SystemBarsStyle.Dark : SystemBarsStyle.Light })
      if (isAndroid) void android.paint({ colour: colour('newTheme_pageBg1') })
    },
    { immediate: true },
  )
  if (!isAndroid) return
  offerCamera()
  void android.addListener('darkMode', ({ dark }) => setTheme(dark ? 'dark' : 'light'))
  // on the first page it puts the app into the background, where it keeps its state
  void App.addListener('backButton', () => (depth() || homeBeneath() ? history.back() : void App.minimizeApp()))
}
