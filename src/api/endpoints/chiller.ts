/*
 * Describes cloud calls as plain data: each key is a call's name, and the helper around the path
 * turns it into a row that `request` can send. Nothing is sent when this table is built. Paths
 * carry no host, because `address` puts the service centre in use before them at each call. No row
 * sets `only` or `host`, so these calls are neither answered in the app nor sent to the chat
 * service. Some rows that read use `post`, so the helper alone does not tell whether something is
 * changed. The two fault lists also share one fixed sort order.
 */
import { change, get, paged, post, replace } from './row'

/**
 * Both fault lists send this with each page. `request` spreads the fixed fields first and the
 * caller's after them, so a caller's `orders` replaces the whole array instead of adding to it.
 * Even `orders: undefined` wins, and `JSON.stringify` then drops the field, leaving the request
 * without a sort order. The array needs a JSON body: in a query, `String` would make it "[object
 * Object],[object Object]". The object is shared, so a change for one list reaches the other.
 */
const newestFirst = {
  orders: [
    { asc: false, field: 'start_time' },
    { asc: false, field: 'fault_status' },
  ],
}

/** Chillers and air compressors. */
export const chiller = {
  // Devices and their data
  addRealtimeCollect: change('/apps-cloud-manager/v1/water-app/device/addRealtimeCollect'),
  cancelRealtimeCollect: change('/apps-cloud-manager/v1/water-app/device/cancelRealtimeCollect'),
  getAllDeviceById: get('/apps-cloud-manager/v1/water-app/device/getAllDevicesById'),
  getWaterDeviceStatistic: get('/apps-cloud-manager/v1/water-app/device/getAllDevicesRunStatisticById'),
  getAllSysDevicesById: get('/apps-cloud-manager/v1/water-app/device/getAllSysDevicesById'),
  getHistoryDataRequest: post('/apps-cloud-manager/v1/water-app/device/getDeviceHistoryParas'),
  getRealtimeCollect: post('/apps-cloud-manager/v1/water-app/device/getRealtimeCollect'),
  getDeviceDetailByNid: get('/apps-cloud-manager/v1/water-app/device/listDeviceDataByNid'),
  getHistoryParamsList: get('/apps-cloud-manager/v1/water-app/device/listDeviceHistoryPropertyNamesByNid'),
  queryProjectDevciceNameList: get('/apps-cloud-manager/v1/water-app/device/listNameById'),
  getDevicePropertyListByNid: post('/apps-cloud-manager/v1/water-app/device/listRealtimeData'),
  saveSortRule: change('/apps-cloud-manager/v1/water-app/device/saveDeviceSortRule'),
  editDeviceNamePost: replace('/apps-cloud-manager/v1/water-app/device/updateDeviceName'),

  // Faults and repair
  getFaultStatistics: post('/apps-cloud-manager/v1/water-app/fault/countFaultByLevel'),
  postCreateRepairOrder: change('/apps-cloud-manager/v1/water-app/fault/createRepairOrder'),
  postErrorCodeAdviceScore: change('/apps-cloud-manager/v1/water-app/fault/errorCodeAdviceScore'),
  getDeviceAllFault: paged(
    post('/apps-cloud-manager/v1/water-app/fault/getDeviceAllFault', { fixed: newestFirst }),
    10,
  ),
  getFaultDetail: post('/apps-cloud-manager/v1/water-app/fault/getDeviceOneFaultDetail'),
  getDevicesFaultByPage: paged(
    post('/apps-cloud-manager/v1/water-app/fault/getDevicesFaultByPage', { fixed: newestFirst }),
    10,
  ),
  getRepairDeviceInfo: get('/apps-cloud-manager/v1/water-app/fault/getRepairDeviceInfo'),
  getIsSupportRepair: get('/apps-cloud-manager/v1/water-app/fault/isSupportRepair'),
  getWaterFaultUnread: get('/apps-cloud-manager/v1/water-app/fault/unread'),

  // Health reports
  queryDeviceReport: get('/apps-cloud-manager/v1/water-app/healthReport/entranceOverview'),
  queryWaterReportList: paged(get('/apps-cloud-manager/v1/water-app/healthReport/page')),
  setReadReport: post('/apps-cloud-manager/v1/water-app/healthReport/saveReadStatus'),

  // Notification switch
  querySwitchStatus: get('/apps-cloud-manager/v1/water-app/notifyRemind/showSwitchStatus'),
  updateSwitchStatus: change('/apps-cloud-manager/v1/water-app/notifyRemind/updateSwitchStatus'),

  // Projects
  saveLastProject: post('/apps-cloud-manager/v1/water-app/project/saveLastProject'),

  // Warnings
  getWarningInfoDetail: get('/apps-cloud-manager/v1/water-app/warningInfo/detail'),
  getEnergyWasteData: get('/apps-cloud-manager/v1/water-app/warningInfo/getEnergyWasteData'),
  getHistoryData: get('/apps-cloud-manager/v1/water-app/warningInfo/getHistoryData'),
  getTotalNum: get('/apps-cloud-manager/v1/water-app/warningInfo/getTotalNum'),
  getUnreadNum: get('/apps-cloud-manager/v1/water-app/warningInfo/getUnreadNum'),
  getWarnData: get('/apps-cloud-manager/v1/water-app/warningInfo/getWarnData'),
  getWarningInfoList: get('/apps-cloud-manager/v1/water-app/warningInfo/list'),
  postSaveReadStatus: post('/apps-cloud-manager/v1/water-app/warningInfo/saveReadStatus'),
}
