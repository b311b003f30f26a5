/** The signed-in person, as the account service knows them. */
export interface User {
  userId: string
  userName: string
  realName?: string
  phone?: string
  personalEmail?: string
  countryCode?: string
  currentTenantId?: string
  currentTenantName?: string
  /** may manage the application or the tenant; added by the app from the user card */
  isAppManager?: boolean
  /** runs the company; added by the app from the user card */
  isTenantAdmin?: boolean
  /** 1: manages projects */
  isManager?: number
}

/** Whether a company has proved who it is: 0 not yet, 1 yes, 2 under review, 3 refused. */
export type Verification = 0 | 1 | 2 | 3

export interface Tenant {
  tenantId: string
  tenantName: string
  authenticationStatus?: Verification
}

export interface UserCard {
  userTenants: Tenant[]
  currentTenantId: string
  isAppAdmin: boolean
  isTenantAdmin: boolean
  /** how it stands with the project that the user has asked for last, until it is there */
  projectApplication?: 'waiting' | 'refused'
}

/** A node of the permission tree; `url` is the permission's code. */
export interface Permission {
  url?: string
  name?: string
  subList?: Permission[]
}

/** A text in every language that the cloud has it in: "zh-CN", "en-US" … */
export type Texts = Record<string, string>

export interface AccountCalls {
  getUserInfo(): User
  userCard(): UserCard
  changeTenant(ask: { tenantId: string }): null
  getUserPermission(): Permission[]
  getDeviceOfflineFaultMap(): { value: string; i18nValue: Texts }[]
}
