import type { Settings } from '../../build/settings'

declare const __BUILD__: Settings

/** The build configuration: fixed when the app is built. `build/settings.ts` documents every value. */
export const build = __BUILD__

export const isDomestic = __BUILD__.LANG === 'cn'

export const manifest = {
  name: 'Velacor',
  versionName: '1.25.0',
  versionCode: 201,
  scheme: 'rorizodevuzirov',
} as const
