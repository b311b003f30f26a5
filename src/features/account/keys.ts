import { stored } from '@/shell/storage'

/**
 * True while this window changes the tenant itself, so that the cloud's announcement of it is not shown. Other windows
 * show it.
 */
export const ownTenantChange = { now: false }
/** the id of the user's session at each service centre */
export const centreSessions = { en: stored<string>('Sso-Session-en'), eu: stored<string>('Sso-Session-eu') }
/** the app is used without an account ("virtual experience") */
export const demoSession = stored<boolean>('isVirtualExperience')
