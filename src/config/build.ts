import type { Settings } from '../../build/settings'

declare const __BUILD__: Settings

/** The build configuration: fixed when the app is built. `build/settings.ts` documents every value. */
export const build = __BUILD__

export const isDomestic = __BUILD__.LANG === 'cn'

/** The app's name, version and scheme: `npm run phone` gives them to both phone projects. */
export { default as manifest } from './manifest.json'
