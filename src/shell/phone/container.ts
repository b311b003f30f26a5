import { App } from '@capacitor/app'
import { Capacitor } from '@capacitor/core'
import { StatusBar, Style } from '@capacitor/status-bar'
import { watch } from 'vue'
import { depth } from '../layers'
import { homeBeneath } from '../stack'
import { colour, theme } from '../theme'
import { android } from './android'
import { offerCamera } from './camera'

/** What a phone's container leaves to the app and a browser does by itself. */
export function startContainer() {
  const isAndroid = Capacitor.getPlatform() === 'android'
  watch(
    theme,
    (name) => {
      const dark = name === 'dark'
      if (isAndroid) void android.paint({ colour: colour('newTheme_pageBg1'), dark })
      else void StatusBar.setStyle({ style: dark ? Style.Dark : Style.Light })
    },
    { immediate: true },
  )
  if (!isAndroid) return
  offerCamera()
  // on the first page it leads out of the app, which goes on where it was
  void App.addListener('backButton', () => (depth() || homeBeneath() ? history.back() : void App.minimizeApp()))
}
