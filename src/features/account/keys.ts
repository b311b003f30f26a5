import { stored } from '@/shell/storage'

/** "1" while the app itself changes the tenant: the announcement that follows is no news */
export const ownTenantChange = stored<string>('noReload')
/** the session that the user holds at each service centre */
export const centreSessions = { en: stored<string>('Sso-Session-en'), eu: stored<string>('Sso-Session-eu') }
/** somebody only tries the app out */
export const demoSession = stored<boolean>('isVirtualExperience')
