import { act, change, get, paged, post, remove, replace } from './row'

/** ZEF units: devices, control, groups, shortcuts, schedules, roles, contacts, repairs, messages, agreements. */
export const zef = {
  // Control actions and task records
  batchDeviceControl: change('/apps-cloud-manager/v1/zef-app/action/batchDeviceControl'),
  deviceControl: change('/apps-cloud-manager/v1/zef-app/action/deviceControl'),
  getFirstTaskTime: get('/apps-cloud-manager/v1/zef-app/action/first-task-time'),
  getActionTaskRecord: get('/apps-cloud-manager/v1/zef-app/action/record'),
  postSingleControlLockConflictCheck: post('/apps-cloud-manager/v1/zef-app/action/singleControlLockConflictCheck'),
  getActionTaskDetail: get('/apps-cloud-manager/v1/zef-app/actionTaskDetail'),

  // Devices and device statistics
  getCommonNames: get('/apps-cloud-manager/v1/zef-app/device/common-names'),
  getDeviceByNid: get('/apps-cloud-manager/v1/zef-app/device/getByNid'),
  getIndoorDeviceParam: get('/apps-cloud-manager/v1/zef-app/device/getIndoorDeviceParam'),
  updateDeviceIcon: change('/apps-cloud-manager/v1/zef-app/device/icon'),
  getIsDeviceRunStatisticLastView: get('/apps-cloud-manager/v1/zef-app/device/isDeviceRunStatisticLastView'),
  getDeviceListIcon: get('/apps-cloud-manager/v1/zef-app/device/list-icon'),
  getListDeviceAction: get('/apps-cloud-manager/v1/zef-app/device/listDeviceAction'),
  getListDeviceActionByScene: get('/apps-cloud-manager/v1/zef-app/device/listDeviceActionByScene'),
  postLockRunStatistic: post('/apps-cloud-manager/v1/zef-app/device/lock-run-statistic'),
  getDeviceList: paged(post('/apps-cloud-manager/v1/zef-app/device/page-v2', { only: 'currentProject' }), 40, 1000),
  devicePageV3: post('/apps-cloud-manager/v1/zef-app/device/page-v3'),
  postRealtimeContractStatistic: post('/apps-cloud-manager/v1/zef-app/device/realtime-contract-statistic'),
  saveDeviceStatisticCardLastView: post('/apps-cloud-manager/v1/zef-app/device/saveDeviceStatisticCardLastView'),

  // Groups and group templates, version 1
  addGroup: change('/apps-cloud-manager/v1/zef-app/group/add'),
  addGroupListTemplate: change('/apps-cloud-manager/v1/zef-app/group/add-template'),
  associatedGroup: change('/apps-cloud-manager/v1/zef-app/group/associated'),
  associatedExistedGroup: change('/apps-cloud-manager/v1/zef-app/group/associated-existed'),
  getDefaultTmp: get('/apps-cloud-manager/v1/zef-app/group/default-tmp'),
  removeGroupListTemplate: remove('/apps-cloud-manager/v1/zef-app/group/delete-tmp', { asks: 'query' }),
  getGroupListTemplate: get('/apps-cloud-manager/v1/zef-app/group/list-template'),
  queryGroup: get('/apps-cloud-manager/v1/zef-app/group/qry'),
  setDefaultTmp: act('/apps-cloud-manager/v1/zef-app/group/set-default-tmp', { asks: 'query' }),
  getTreeWithDevice: post('/apps-cloud-manager/v1/zef-app/group/treeWithDevice'),
  updateGroup: change('/apps-cloud-manager/v1/zef-app/group/update'),
  updateGroupTemplate: replace('/apps-cloud-manager/v1/zef-app/group/update-template'),

  // Groups, version 2
  app_addGroup: change('/apps-cloud-manager/v2/zef-app/group/add'),
  app_smartRename: change('/apps-cloud-manager/v2/zef-app/group/ai/rename/device-grouped'),
  app_deivceReName: replace('/apps-cloud-manager/v2/zef-app/group/ai/rename/device-ungroup'),
  app_removeDeviceToGroup: change('/apps-cloud-manager/v2/zef-app/group/associated-existed'),
  deleteGroup: remove('/apps-cloud-manager/v2/zef-app/group/deletes'),
  postGroupSort: change('/apps-cloud-manager/v2/zef-app/group/sort'),
  app_editGroup: replace('/apps-cloud-manager/v2/zef-app/group/update'),

  // Quick-control shortcuts
  postQuickControlAction: act('/apps-cloud-manager/v1/zef-app/quick/control/action', { method: 'GET' }),
  postQuickControlAdd: change('/apps-cloud-manager/v1/zef-app/quick/control/add'),
  addGuidance: get('/apps-cloud-manager/v1/zef-app/quick/control/addGuidance'),
  getQuickControlAddGuidance: get('/apps-cloud-manager/v1/zef-app/quick/control/addGuidance'),
  postQuickControlDelete: remove('/apps-cloud-manager/v1/zef-app/quick/control/deletes'),
  postQuickControlGetById: get('/apps-cloud-manager/v1/zef-app/quick/control/getById'),
  hasGuidance: get('/apps-cloud-manager/v1/zef-app/quick/control/hasGuidance'),
  getQuickControlHasGuidance: get('/apps-cloud-manager/v1/zef-app/quick/control/hasGuidance'),
  getQuickControlIsSameName: get('/apps-cloud-manager/v1/zef-app/quick/control/isSameName'),
  postQuickControlList: post('/apps-cloud-manager/v1/zef-app/quick/control/list'),
  postQuickControlSetOnOff: change('/apps-cloud-manager/v1/zef-app/quick/control/setOnOff'),
  postQuickControlSort: change('/apps-cloud-manager/v1/zef-app/quick/control/sort'),
  postQuickControlUpdate: replace('/apps-cloud-manager/v1/zef-app/quick/control/update'),

  // Schedules and schedule tasks
  getPageScheduleTask: paged(get('/apps-cloud-manager/v1/zef-app/page-schedule-task'), 10),
  getScheduleTaskList: paged(get('/apps-cloud-manager/v1/zef-app/page-schedule-task'), 99),
  scheduleAdd: change('/apps-cloud-manager/v1/zef-app/schedule/add'),
  calendarDay: get('/apps-cloud-manager/v1/zef-app/schedule/calendar-day'),
  calendarPeriod: get('/apps-cloud-manager/v1/zef-app/schedule/calendar-period'),
  calendarPeriodCollect: get('/apps-cloud-manager/v1/zef-app/schedule/calendar-period/collect'),
  calendarDelete: remove('/apps-cloud-manager/v1/zef-app/schedule/deletes'),
  enableSchedule: act('/apps-cloud-manager/v1/zef-app/schedule/enableSchedule'),
  enableScheduleTask: act('/apps-cloud-manager/v1/zef-app/schedule/enableScheduleTask'),
  getById: get('/apps-cloud-manager/v1/zef-app/schedule/getById'),
  qryConflictSchedule: post('/apps-cloud-manager/v1/zef-app/schedule/qryConflictSchedule'),
  scheduleUpdate: replace('/apps-cloud-manager/v1/zef-app/schedule/update'),

  // Roles and device rights of members
  postAuthorityDeleteUserFromRole: remove('/apps-cloud-manager/v1/zef-app/authority/deleteUserFromRole'),
  postPermissionDisabled: change('/apps-cloud-manager/v1/zef-app/authority/disable'),
  postPermissionEnable: change('/apps-cloud-manager/v1/zef-app/authority/enable'),
  getTreeWithDevice2: get('/apps-cloud-manager/v1/zef-app/authority/list/treeWithDevice'),
  postAuthorityPageQueryUser: paged(post('/apps-cloud-manager/v1/zef-app/authority/pageQueryUser'), 40),
  postMembersPage: paged(post('/apps-cloud-manager/v1/zef-app/authority/pageQueryUserWithRole'), 20),
  postAuthoritySaveRoleUserAndUserDevice: change('/apps-cloud-manager/v1/zef-app/authority/saveRolesUserAndUserDevice'),
  postAuthorityUpdateUserAndDevice: replace('/apps-cloud-manager/v1/zef-app/authority/updateUserAndDevice'),

  // After-sale helper contacts
  addMember: change('/apps-cloud-manager/v1/zef-app/helper/addTell'),
  deleteMember: remove('/apps-cloud-manager/v1/zef-app/helper/deleteTell', { asks: 'query' }),
  modifyStatus: change('/apps-cloud-manager/v1/zef-app/helper/modifyStatus'),
  editMember: replace('/apps-cloud-manager/v1/zef-app/helper/modifyTell'),
  getAfterSaleServiceHelperStatus: get('/apps-cloud-manager/v1/zef-app/helper/queryStatus'),
  queryStatus: get('/apps-cloud-manager/v1/zef-app/helper/queryStatus'),
  getAllMemberList: get('/apps-cloud-manager/v1/zef-app/helper/queryTell'),

  // Maintenance and faults
  getFaultList: get('/apps-cloud-manager/v1/zef-app/fault/current'),
  backupOn: change('/apps-cloud-manager/v1/zef-app/maintenance/backup-on'),
  getContactInfo: get('/apps-cloud-manager/v1/zef-app/maintenance/contact-info'),
  afterServiceOrder: change('/apps-cloud-manager/v1/zef-app/maintenance/fault/after-service-order'),
  countByCate: get('/apps-cloud-manager/v1/zef-app/maintenance/fault/countByCate'),
  allFault: get('/apps-cloud-manager/v1/zef-app/maintenance/fault/cur/all'),
  getCurrentFaultPage: paged(get('/apps-cloud-manager/v1/zef-app/maintenance/fault/current/detail/page'), 10),
  getByFaultId: get('/apps-cloud-manager/v1/zef-app/maintenance/fault/getByFaultId'),
  getFaultUnread: get('/apps-cloud-manager/v1/zef-app/maintenance/fault/unread'),
  postOrderCountByCate: post('/apps-cloud-manager/v1/zef-app/maintenance/order/countByCate'),
  postOrderPage: paged(post('/apps-cloud-manager/v1/zef-app/maintenance/order/page'), 10),

  // System messages
  countBySysType: post('/apps-cloud-manager/v1/zef-app/sys/message/countBySysType'),
  deleteSystemFault: remove('/apps-cloud-manager/v1/zef-app/sys/message/deletes'),
  getSystemFaultDetail: get('/apps-cloud-manager/v1/zef-app/sys/message/messageDetail'),
  getSystemFaultPage: paged(post('/apps-cloud-manager/v1/zef-app/sys/message/messagePage'), 10),
  readSystemFault: post('/apps-cloud-manager/v1/zef-app/sys/message/saveRead'),

  // Agreements
  saveLatestVersion: get('/apps-cloud-manager/v1/zef-app/private-agreement/log/save'),
  getProtocolList: get('/apps-cloud-manager/v1/zef-app/private/version-list/online'),
  getProtocolDestory: change('/apps-cloud-manager/v1/zef-app/service-agreement/cancel', { method: 'GET' }),
  getProtocolDetail: get('/apps-cloud-manager/v1/zef-app/service-agreement/content'),
  getProtocolAftersale: get('/apps-cloud-manager/v1/zef-app/service-agreement/getAgreement'),
  getProtocolPermission: get('/apps-cloud-manager/v1/zef-app/service-agreement/permission'),

  // Home data
  getEnergyCost: get('/apps-cloud-manager/v1/zef-app/energy-cost'),
  getWeatherDetail: get('/apps-cloud-manager/v1/zef-app/getCorvathWeatherByCloudAreaId'),
  postIsT9Project: get('/apps-cloud-manager/v1/zef-app/isT9Project'),
  notifyChangeSeasonToUnClock: change('/apps-cloud-manager/v1/zef-app/notifyChangeSeasonToUnClock', { method: 'GET' }),
  getRealtimePower: get('/apps-cloud-manager/v1/zef-app/realtime-power'),
  getUnreadEventList: get('/apps-cloud-manager/v1/zef-app/unreadEventList'),
}
