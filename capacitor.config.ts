import type { CapacitorConfig } from '@capacitor/cli'

const config: CapacitorConfig = { appId: 'app.velacor', appName: 'Velacor', webDir: 'dist/en' }
export default config
