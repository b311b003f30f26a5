import { change, get, post, remove, replace } from './row'

/** Accounts, dictionaries, rights, versions and the assistant chat. */
export const account = {
  // Account service
  getIPRegion: get('/kelt-basic-account/v1/ip/region'),
  getLocationList: post('/kelt-basic-account/v1/location', { fixed: { type: 'COUNTRY' } }),
  getCountryTree: get('/kelt-basic-account/v1/location/country/tree', { fixed: { countryCode: 'CN' } }),
  postManageStaffAdd: change('/kelt-basic-account/v1/manage/staff/add'),
  verifyTenant: change('/kelt-basic-account/v1/tenant/verify'),
  getUserMessage: get('/kelt-basic-account/v1/user/basic/message'),
  changeTenant: change('/kelt-basic-account/v1/user/change/tenant'),
  checkEmailCode: post('/kelt-basic-account/v1/user/check/email/verification/code', { tapped: true }),
  checkPhoneCode: post('/kelt-basic-account/v1/user/check/verification/code', { tapped: true }),
  loginByPhonePwd: post('/kelt-basic-account/v1/user/login/cypher', { tapped: true }),
  loginByAccount: post('/kelt-basic-account/v1/user/login/email', { tapped: true }),
  login: post('/kelt-basic-account/v1/user/login/phone/verification', { tapped: true }),
  logoff: change('/kelt-basic-account/v1/user/logoff', { method: 'GET' }),
  getUserInfo: get('/kelt-basic-account/v1/user/message'),
  register: change('/kelt-basic-account/v1/user/register'),
  registerByEmail: change('/kelt-basic-account/v1/user/register/email'),
  registerVom: change('/kelt-basic-account/v1/user/register/vom'),
  retrievePassword: change('/kelt-basic-account/v1/user/retrieve/password'),
  retrievePasswordByEmail: change('/kelt-basic-account/v1/user/retrieve/password/email'),
  getCheckEmailCode: post('/kelt-basic-account/v1/user/send/email/verification/code', { tapped: true }),
  getCheckCode: post('/kelt-basic-account/v1/user/send/verification/code', { tapped: true }),
  updateUserMessage: change('/kelt-basic-account/v1/user/update/message'),
  helpApplicationConfig: get('/kelt-basic-account/v2/help/application/config', { fixed: { appCode: 'quon-vom-app' } }),
  userCard: get('/kelt-basic-account/v2/user/card', {
    fixed: { applicationCode: 'quon-vom', sideType: 'APPLICATION' },
  }),
  visitorLogin: post('/kelt-basic-account/v2/user/login/visitor', {
    tapped: true,
    fixed: { applicationCodeList: ['quon-vom', 'quon-cac'], tenantCount: 2 },
  }),
  getUserPermission: get('/kelt-basic-account/v2/user/page/permission/list', {
    fixed: { applicationCode: 'quon-vom' },
  }),
  postMenuPermissionList: get('/kelt-basic-account/v2/user/page/permission/list', {
    fixed: { type: '1', applicationCode: 'quon-vom' },
  }),
  getUserSensitiveInfo: get('/kelt-basic-account/v2/user/sensitive/info'),

  // Dictionary service
  getDeviceOfflineFaultMap: get('/kelt-basic-dict/v2/appDict/dictionary', {
    fixed: { appCode: 'quon-cac', code: 'device_fault_cause' },
  }),

  // Permission service
  postDeptListByUser: post('/apps-permission/v1/dept/listByUser'),
  postMenuPermissionListByRole: post('/apps-permission/v1/menu/permission/list'),
  postMenuPermissionUpdate: replace('/apps-permission/v1/menu/permission/update'),
  checkHasTenant: get('/apps-permission/v1/partner/get/parent'),
  postRoleCreate: change('/apps-permission/v1/role/create'),
  postRoleDelete: remove('/apps-permission/v1/role/delete'),
  postRoleList: post('/apps-permission/v1/role/list'),
  postRoleUpdate: replace('/apps-permission/v1/role/update'),

  // Version manager
  appUseGetLatest: post('/apps-version-manager/v1/app/use/getLatest'),

  // Assistant chat service
  postChatMessage: post('/dify/server/v1/chat-messages', { host: 'chat' }),
}
