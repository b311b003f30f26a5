import { stored } from '@/shell/storage'

/** while the app itself changes the tenant, the announcement that follows is no news; to another window it is */
export const ownTenantChange = { now: false }
/** the session that the user holds at each service centre */
export const centreSessions = { en: stored<string>('Sso-Session-en'), eu: stored<string>('Sso-Session-eu') }
/** somebody only tries the app out */
export const demoSession = stored<boolean>('isVirtualExperience')
