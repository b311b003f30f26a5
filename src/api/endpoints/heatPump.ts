import { act, change, get, paged, post, remove, replace } from './row'

/** Heat pumps, and the projects of every kind. */
export const heatPump = {
  // Control and task records
  postControlFailReTry: change('/apps-cloud-manager/v1/hp-app/control/failReTry'),
  postBatchDeviceAction: post('/apps-cloud-manager/v1/hp-app/control/getBatchDeviceAction'),
  getHeatpumpFirstTaskTime: get('/apps-cloud-manager/v1/hp-app/control/getTaskRecordFirstTime'),
  getHeatpumpPageScheduleTask: paged(get('/apps-cloud-manager/v1/hp-app/control/pageTaskRecord'), 3),
  sendBatchControl: change('/apps-cloud-manager/v1/hp-app/control/sendBatchControl'),
  heatpumpDeviceControl: change('/apps-cloud-manager/v1/hp-app/control/singleControl'),
  getHeatpumpPageScheduleTaskV2: paged(get('/apps-cloud-manager/v2/hp-app/control/pageTaskRecord'), 10),
  getHeatpumpActionTaskDetailV2: get('/apps-cloud-manager/v2/hp-app/control/taskRecordDetail'),

  // Devices and units
  heatpumpNameUpdate: replace('/apps-cloud-manager/v1/hp-app/device/batchUpdateDeviceName'),
  getDeviceStatistic: post('/apps-cloud-manager/v1/hp-app/device/deviceStatusStat'),
  getHeatpumpDeviceByNid: get('/apps-cloud-manager/v1/hp-app/device/getDeviceByNid'),
  getProjectMasterTypeStatus: get('/apps-cloud-manager/v1/hp-app/device/getProjectMasterTypeStatus'),
  getHeatpumpDeviceList: paged(post('/apps-cloud-manager/v1/hp-app/device/pageMaster'), 40, 1000),
  getQueryUnitList: get('/apps-cloud-manager/v1/hp-app/device/queryUnitList'),

  // Faults, repair orders and fault notices
  heatPumpRepair_creatRepairOrder: change('/apps-cloud-manager/v1/hp-app/fault/afterServiceOrder'),
  getAppFaultNotify: get('/apps-cloud-manager/v1/hp-app/fault/appFaultNotify'),
  heatPumpRepair_contactInfo: get('/apps-cloud-manager/v1/hp-app/fault/contactInfo'),
  heatPumpRepair_queryFailDeviceList: get('/apps-cloud-manager/v1/hp-app/fault/cur/all'),
  postEditNotifyFreq: replace('/apps-cloud-manager/v1/hp-app/fault/editNotifyFreq'),
  heatPumpFault_statistics: post('/apps-cloud-manager/v1/hp-app/fault/faultLevelStatistics'),
  postFaultNotifyOnOff: change('/apps-cloud-manager/v1/hp-app/fault/faultNotifyOnOff'),
  getHeatpumpDetailByFaultId: get('/apps-cloud-manager/v1/hp-app/fault/getFaultDetailInfo'),
  getFaultNotifyDetail: get('/apps-cloud-manager/v1/hp-app/fault/getFaultNotifyDetail'),
  getHeatPumpFaultList: paged(post('/apps-cloud-manager/v1/hp-app/fault/pageFault'), 3),
  getHeatpumpDefaultList: paged(post('/apps-cloud-manager/v1/hp-app/fault/pageFault'), 10),
  getHeatpumpFaultPage: paged(post('/apps-cloud-manager/v1/hp-app/fault/pageFault'), 10),

  // Partitions
  addHeatpumpArea: change('/apps-cloud-manager/v1/hp-app/partition/createPartition'),
  deleteHeatpumpArea: remove('/apps-cloud-manager/v1/hp-app/partition/deletePartition', { method: 'GET' }),
  getHeatpumpGroupTree: get('/apps-cloud-manager/v1/hp-app/partition/getPartitionsByProjectId', {
    only: 'withHeatPumps',
  }),
  associatedExistedHeatpumpArea: change('/apps-cloud-manager/v1/hp-app/partition/migratePartition'),
  updateHeatpumpArea: replace('/apps-cloud-manager/v1/hp-app/partition/updatePartition'),

  // Projects
  checkUserHasProject: get('/apps-cloud-manager/v1/hp-app/project/checkUserHasProject'),
  getColdWarnByProject: post('/apps-cloud-manager/v1/hp-app/project/getColdWarnByProject'),
  getAllLastProject: get('/apps-cloud-manager/v1/hp-app/project/getLastOneProject'),
  getLastProject: post('/apps-cloud-manager/v1/hp-app/project/getLastProject'),
  queryProjectById: get('/apps-cloud-manager/v1/hp-app/project/getProjectById', { only: 'withProjectId' }),
  getProjectList: paged(post('/apps-cloud-manager/v1/hp-app/project/getProjectsByPage'), 10),
  getProjectPermission: get('/apps-cloud-manager/v1/hp-app/project/getUserProjectPermission'),

  // Schedules
  postScheduleAdd: change('/apps-cloud-manager/v1/hp-app/schedule/add'),
  getCalendarPeriodCollect: get('/apps-cloud-manager/v1/hp-app/schedule/calendar-period/collect'),
  getScheduleCalendarPeriodCollect: get('/apps-cloud-manager/v1/hp-app/schedule/calendar-period/collect'),
  postScheduleDeletes: remove('/apps-cloud-manager/v1/hp-app/schedule/deletes'),
  postSchduleEnableSchedule: act('/apps-cloud-manager/v1/hp-app/schedule/enableSchedule'),
  postScheduleEnableScheduleTask: act('/apps-cloud-manager/v1/hp-app/schedule/enableScheduleTask'),
  getHeatPumpScheduleById: get('/apps-cloud-manager/v1/hp-app/schedule/getById'),
  postSchedulePage: paged(post('/apps-cloud-manager/v1/hp-app/schedule/page'), 100),
  postHPQryConflictSchedule: post('/apps-cloud-manager/v1/hp-app/schedule/qryConflictSchedule'),
  postHPSchduleUpdate: replace('/apps-cloud-manager/v1/hp-app/schedule/update'),
}
