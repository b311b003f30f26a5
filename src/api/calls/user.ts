import type { Tenant, User } from './account'

/** Whether a company has proved who it is: 0 not yet, 1 yes, 2 under review, 3 refused. */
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

/** The after-sale helper of a project: when something fails it calls the maker's engineers. */
export interface AfterSaleHelper {
  /** 1 on, 0 off */
  status: 0 | 1
  /** false until somebody has set it up */
  isStarted: boolean
  /** the user is still to be reminded of it this month */
  needRemind: boolean
}

/** Whom the engineers call back. */
export interface HelperContact {
  id: string
  tellName: string
  /** a mobile number of 11 digits */
  tellPhone: string
}
type NewHelperContact = Omit<HelperContact, 'id'> & { projectCode: string }

/** Which messages of a project reach the phone of a user. */
export interface MessageSwitches {
  isOpenFaultAlarmSwitch: boolean
  isOpenHealthReportSwitch: boolean
  isOpenTrafficWarnSwitch: boolean
  isOpenWarningInfoSwitch: boolean
}
export type MessageType =
  | 'CHILLER_FAULT_NOTIFY'
  | 'CHILLER_HEALTH_REPORT_NOTIFY'
  | 'CHILLER_SIM_TRAFFIC_NOTIFY'
  | 'CHILLER_WARNING_INFO_NOTIFY'

export interface UserCalls {
  getUserMessage(): Account
  updateUserMessage(ask: { realName: string }): unknown
  helpApplicationConfig(): { enabled?: boolean; enableFeedback?: boolean }
  appUseGetLatest(ask: { appId: string; channelId?: number }): AppVersion
  getProjectPermission(): Record<string, boolean>

  getAfterSaleServiceHelperStatus(ask: { projectCode: string }): AfterSaleHelper
  queryStatus(ask: { projectCode: string }): AfterSaleHelper
  /** "0": no more reminders this month */
  setRemindStatus(ask: { projectCode: string; needRemind: string }): unknown
  modifyStatus(ask: { projectCode: string; status: 0 | 1 | '0' | '1' }): unknown
  getAllMemberList(ask: { projectCode: string }): HelperContact[]
  addMember(list: NewHelperContact[]): unknown
  editMember(list: (NewHelperContact & { id: string })[]): unknown
  deleteMember(ask: { id: string }): unknown

  querySwitchStatus(ask: { projectCode: string }): MessageSwitches
  updateSwitchStatus(ask: { projectCode: string; notifyType: MessageType; notifyStatus: boolean }): unknown

  /** whether the user has seen a guide, by its code */
  getQuickControlHasGuidance(ask: { guidanceCode: string }): boolean
  hasGuidance(ask: { guidanceCode: string }): boolean
  getQuickControlAddGuidance(ask: { guidanceCode: string }): unknown
  addGuidance(ask: { guidanceCode: string }): unknown

  postChatMessage(ask: { query: string }): { answer: string }
}
