import { act, change, get, paged, post, remove, replace } from './row'

/** Fan-coil units. */
export const fanCoil = {
  // Control actions and task records
  batchDeviceControlFCU: change('/apps-cloud-manager/v1/fcu-app/action/batchDeviceControl'),
  deviceControlFCU: change('/apps-cloud-manager/v1/fcu-app/action/deviceControl'),
  getFirstTaskTimeFCU: get('/apps-cloud-manager/v1/fcu-app/action/first-task-time'),
  getActionTaskRecordFCU: get('/apps-cloud-manager/v1/fcu-app/action/record'),
  postSingleControlLockConflictCheckFCU: post('/apps-cloud-manager/v1/fcu-app/action/singleControlLockConflictCheck'),

  // Devices, statistics and faults
  getCommonNamesFCU: get('/apps-cloud-manager/v1/fcu-app/device/common-names'),
  deviceNameUpdateFCU: replace('/apps-cloud-manager/v1/fcu-app/device/deviceNameUpdate'),
  getCurrentFaultPageFCU: paged(get('/apps-cloud-manager/v1/fcu-app/device/fault/current/detail/page'), 10),
  getDeviceByNidFCU: get('/apps-cloud-manager/v1/fcu-app/device/getByNid'),
  getDeviceListFCU: paged(post('/apps-cloud-manager/v1/fcu-app/device/page', { only: 'currentProject' }), 40, 1000),
  postRealtimeContractStatisticFCU: post('/apps-cloud-manager/v1/fcu-app/device/status/statistics'),
  getTreeWithDeviceFCU: post('/apps-cloud-manager/v1/fcu-app/device/treeWithDevice'),

  // Groups and group templates
  app_addGroupFCU: change('/apps-cloud-manager/v1/fcu-app/device/group/add'),
  app_smartRenameFCU: change('/apps-cloud-manager/v1/fcu-app/device/group/ai/rename/device-grouped'),
  associatedExistedGroupFCU: change('/apps-cloud-manager/v1/fcu-app/device/group/associated-existed'),
  getDefaultTmpFCU: get('/apps-cloud-manager/v1/fcu-app/device/group/default-tmp'),
  deleteGroupFCU: remove('/apps-cloud-manager/v1/fcu-app/device/group/deletes'),
  app_editGroupFCU: replace('/apps-cloud-manager/v1/fcu-app/device/group/update'),

  // System messages
  deleteSystemFaultFCU: remove('/apps-cloud-manager/v1/fcu-app/device/sys/message/deletes'),
  getSystemFaultPageFCU: paged(post('/apps-cloud-manager/v1/fcu-app/device/sys/message/messagePage'), 10),
  readSystemFaultFCU: post('/apps-cloud-manager/v1/fcu-app/device/sys/message/saveRead'),

  // Home
  getUnreadEventListFCU: get('/apps-cloud-manager/v1/fcu-app/home/unreadEventList'),

  // Schedules and schedule tasks
  scheduleAddFCU: change('/apps-cloud-manager/v1/fcu-app/schedule/add'),
  calendarPeriodFCU: get('/apps-cloud-manager/v1/fcu-app/schedule/calendar-period'),
  calendarDeleteFCU: remove('/apps-cloud-manager/v1/fcu-app/schedule/deletes'),
  enableScheduleFCU: act('/apps-cloud-manager/v1/fcu-app/schedule/enableSchedule'),
  getByIdFCU: get('/apps-cloud-manager/v1/fcu-app/schedule/getById'),
  getPageScheduleTaskFCU: paged(get('/apps-cloud-manager/v1/fcu-app/schedule/page-schedule-task'), 10),
  getScheduleTaskListFCU: paged(get('/apps-cloud-manager/v1/fcu-app/schedule/page-schedule-task'), 99),
  qryConflictScheduleFCU: post('/apps-cloud-manager/v1/fcu-app/schedule/qryConflictSchedule'),
  scheduleUpdateFCU: replace('/apps-cloud-manager/v1/fcu-app/schedule/update'),

  // Commands and schedule switch
  getListDeviceActionFCU: post('/apps-cloud-manager/v1/fcu-app/action/listDeviceAction'),
  enableScheduleTaskFCU: act('/apps-cloud-manager/v1/fcu-app/schedule/enableScheduleTask'),
}
