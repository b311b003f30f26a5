import type { Permission } from './account'
import type { GroupNode } from './devices'
import type { Paging } from './envelope'
import type { Project } from './project'

export interface Role {
  roleId: string
  roleName: string
  roleDesc?: string
  /** "APPLICATION_MANAGER" manages the whole application */
  roleCode?: string
  /** 0: made by the users, who may change it */
  sysDefault: number
  /** false: people whom the caller does not manage hold it */
  isEditable?: boolean
  /** false: it holds rights that the caller does not have */
  isGrantable?: boolean
}

/** A person's place in a role of a project. */
export interface Member {
  id: string
  userId: string
  userName: string
  phone?: string
  personalEmail?: string
  /** reaches the whole project, whatever the role says */
  isAdmin: boolean
  isAuthorized: boolean
  /** false: they also reach devices that the caller does not manage */
  isEditable?: boolean
  /** 1: the outdoor units of the devices belong to the scope */
  containOutdoor: 0 | 1
  /** the devices that the person reaches, in their groups */
  groupDtoList?: ScopeGroup[]
}
export interface ScopeGroup extends GroupNode {
  selectDeviceTotal?: number
}

export interface FoundMember {
  userId: string
  roleId: string
  userName: string
  phone?: string
  roleName: string
}
export interface Candidate {
  id: string
  name: string
  phone?: string
  /** holds the role already */
  check: boolean
  /** runs the company, and so reaches everything without a role */
  isAdmin?: boolean
}

export interface Department {
  deptId: string
  deptName: string
  childDepts?: Department[]
}

export interface MenuItem extends Permission {
  id: number
  name: string
  /** 1 menu, 2 page, 3 operation */
  type: 1 | 2 | 3
  /** kinds of equipment, or "common" */
  tags?: string[]
  subList?: MenuItem[]
}

interface App {
  appCode: string
}
interface Scope {
  deviceNidList: string[]
  projectCode: string
  containOutdoor: 0 | 1
}
interface RoleRecord extends App {
  roleId: string | null
  roleName: string
  roleDesc: string
  sysDefault: 0
}
export interface ScopeTreeAsk {
  projectId: string
  projectCode: string
  deviceType: string
  showUngroup: boolean
  showUngroupDevice: boolean
  showUnGroupDevice: boolean
}

export interface Gateway {
  gatewaySn: string
  nid: string
  sysId: string
  systemCount: number
  outdoorCount: number
  indoorCount: number
}
interface GatewayAsk {
  projectId: string
  deviceList: { deviceSn: string; deviceNid: string; sysId: string }[]
}
export interface FaultContact {
  userName: string
  email: string
  emailSendMode?: string
}
/** The company under which a new one is created. */
export interface Partner {
  id: string
  tenantId: string
  departmentId: string
  partnerShipTypeId: string
}
export interface NewProject {
  name: string
  projectType: number
  projectScene: string
  adminName?: string
  adminEmail?: string
  areaId: string
  countryCode: string
  onlyCreateProject?: boolean
  departmentId?: string
  partnerShipTypeId?: string
  tenantName?: string
  parentId?: string
  parentTenantId?: string
}

/** Names of uploaded pictures that prove who a company is, one of them at least. */
export interface Proof {
  businessLicense: string
  vomContract: string
}
export interface ProjectWish {
  projectCode: string
  projectName: string
  verificationCode: string
}
export interface CompanyApplication extends Proof, ProjectWish {
  locationId: string
  password: string
  personalEmail: string
  phone: string
  registeredAddress: string
  tenantName: string
  username: string
}

export interface Area {
  code: string
  name: string
  children?: Area[]
}

export interface MemberCalls {
  postRoleList(ask: App): Role[]
  postRoleCreate(ask: RoleRecord): unknown
  postRoleUpdate(ask: RoleRecord): unknown
  postRoleDelete(ask: App & { roleId: string }): unknown
  postMembersPage(ask: Paging & { projectId: string; roleId: string; userName: string }): Member[]
  /** in one project, or without its id in all */
  postPermissionEnable(ask: { roleId: string; userId: string; projectId?: string }): unknown
  postPermissionDisabled(ask: { roleId: string; userId: string; projectId?: string }): unknown
  postAuthorityDeleteUserFromRole(ask: { id: string }): unknown
  postAuthorityPageQueryUser(ask: Paging & { projectId: string; userName: string }): FoundMember[]
  getUserSetRangeList(ask: { excludeRoleId: string; projectId: string; name: string }): Candidate[]
  postDeptListByUser(ask: App): Department[]
  postManageStaffAdd(ask: {
    departmentIdList: string[]
    opinionRemark: string
    phone: string
    email: string | null
    username: string
  }): { userId: string }
  postAuthoritySaveRoleUserAndUserDevice(
    ask: Scope & { roleIdList: string[]; userId: string; projectId: string },
  ): unknown
  postAuthorityUpdateUserAndDevice(ask: Scope & { id: string }): unknown
  getTreeWithDevice2(ask: ScopeTreeAsk): GroupNode[]
  postMenuPermissionListByRole(ask: App & { ownId: string; type: 1 }): MenuItem[]
  postMenuPermissionList(ask: Readonly<Record<string, unknown>>): MenuItem[]
  postMenuPermissionUpdate(ask: App & { ownId: string; type: 1; menuIds: number[] }): unknown

  getProjectScenceList(): { code: string; value: string }[]
  getCountryList(): { code: string; nameEn: string }[]
  getCityList(ask: { country: string }): { id: string; name: string }[]
  checkHasTenant(ask: { tenantNameOrCode: string }): Partner | null
  createTenantAndProject(ask: NewProject): { id: string }
  getGatewaySnList(ask: { projectId: string }): Pick<Gateway, 'gatewaySn' | 'nid' | 'sysId'>[]
  getUnArchivedGateway(ask: { accurateGatewaySn: string }): Gateway[]
  addDeviceBySn(ask: GatewayAsk): unknown
  deleteDeviceBySn(ask: GatewayAsk): unknown
  getProjectInfoById(ask: { id: string }): Project & { deviceFaultContactList?: FaultContact[] }
  updateDeviceFaultContact(ask: { code: string; deviceFaultContactList: FaultContact[] }): unknown

  /** provinces, with their cities and districts */
  getCountryTree(): Area[]
  areaTree(): Area[]
  getUserSensitiveInfo(ask: { userId?: string }): { phone?: string; personalEmail?: string }
  verifyTenant(ask: Proof & Partial<ProjectWish>): unknown
  registerVom(ask: CompanyApplication): unknown
}
