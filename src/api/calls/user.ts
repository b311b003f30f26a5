import type { Tenant, User } from './account'

/** Whether a company has proved who it is: 0 not yet, 1 yes, 2 being looked at, 3 refused. */
export type Verification = 0 | 1 | 2 | 3

export interface CheckedTenant extends Tenant {
  authenticationStatus?: Verification
}

/** The signed-in person, with what their own pages show of them. */
export interface Account extends User {
  username?: string
  tenantList?: CheckedTenant[]
}

/** The newest build of the app for a platform. */
export interface AppVersion {
  /** what is new, one line each */
  msg?: string
  /** the name shown */
  externalVersion: string
  /** the number compared */
  internalVersion: number | string
  /** the package for Android phones */
  fileUrl?: string
  /** "1": the app must not be used without it */
  upgrade: string
}

export interface UserCalls {
  updateUserMessage(ask: { realName: string }): unknown
  helpApplicationConfig(): { enabled?: boolean; enableFeedback?: boolean }
  appUseGetLatest(ask: { appId: string; channelId?: number }): AppVersion
  getProjectPermission(): Record<string, boolean>
}
