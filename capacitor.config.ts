import type { CapacitorConfig } from '@capacitor/cli'
import { dependencies } from './package.json'
import { id, name } from './src/config/manifest.json'

/** set by `npm run phone -- local`: the app comes from there instead of from the phone */
const url = process.env.PHONE_URL

const config: CapacitorConfig = {
  appId: id,
  appName: name,
  webDir: 'dist/phone',
  server: url ? { url, cleartext: true } : undefined,
  android: {
    // there PhonePlugin paints the bars
    includePlugins: Object.keys(dependencies).filter((one) => one !== '@capacitor/status-bar'),
  },
}
export default config
