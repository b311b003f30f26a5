import type { CapacitorConfig } from '@capacitor/cli'
import { id, name } from './src/config/manifest.json'

/** set by `npm run phone -- local`: the app comes from there instead of from the phone */
const url = process.env.PHONE_URL

const config: CapacitorConfig = {
  appId: id,
  appName: name,
  webDir: 'dist/phone',
  server: url ? { url, cleartext: true } : undefined,
  // the start screen's, until the first page is there; iPhones take that of the page from then on, but only without it
  android: { backgroundColor: '#1962FF' },
  // no page may give an iPhone another folder to start from
  cordova: { preferences: { DisableDeploy: 'true' } },
  plugins: {
    // read by `android/app/build.gradle`
    Files: { market: process.env.MARKET },
    // the app fills the whole screen; its styles keep clear of the phone's bars
    SystemBars: { insetsHandling: 'native', initialViewportFitValueHint: 'cover', style: 'DARK' },
  },
}
export default config
