import { change, get, post, replace } from './row'

/** What belongs to no single kind of equipment: energy home, statistics, reports, areas, reminders; chiller control. */
export const common = {
  // Energy home of the ZEF kind
  allV4Device: post('/apps-cloud-manager/v1/appHome/allV4Device'),
  forgetEnergyWaste: post('/apps-cloud-manager/v1/appHome/forgetEnergyWaste'),
  getBuildInfo: get('/apps-cloud-manager/v1/appHome/getBuildInfo'),
  getBusinessEnergyOverview: post('/apps-cloud-manager/v1/appHome/getBusinessEnergyOverview'),
  getDeviceInfo: get('/apps-cloud-manager/v1/appHome/getDeviceInfo'),
  getEnergySaveModules: post('/apps-cloud-manager/v1/appHome/getEnergySaveModules'),
  heatDissEnergyWaste: post('/apps-cloud-manager/v1/appHome/heatDissEnergyWaste'),
  indexTopBanner: post('/apps-cloud-manager/v1/appHome/indexTopBanner'),
  modifyEnergySaveModules: replace('/apps-cloud-manager/v1/appHome/modifyEnergySaveModules'),
  openWindowEnergyWaste: post('/apps-cloud-manager/v1/appHome/openWindowEnergyWaste'),
  overRunEnergyWaste: post('/apps-cloud-manager/v1/appHome/overRunEnergyWaste'),
  refrigerantAbnormalEnergyWaste: post('/apps-cloud-manager/v1/appHome/refrigerantAbnormalEnergyWaste'),

  // Energy calls, whose path depends on the home in use
  getDeviceForTempSetting: post('/apps-cloud-manager/v1/{home}/getDeviceForTempSetting'),
  getDeviceForTurnOff: post('/apps-cloud-manager/v1/{home}/getDeviceForTurnOff'),
  getElectricityPrice: post('/apps-cloud-manager/v1/{home}/getElectricityPrice'),
  getEnergyListByType: post('/apps-cloud-manager/v1/{home}/getEnergyListByType'),
  getEnergyOverView: post('/apps-cloud-manager/v1/{home}/getEnergyOverView'),
  getLatestMonthWaste: post('/apps-cloud-manager/v1/{home}/getLatestMonthWaste'),
  getOutdoorMeterCount: post('/apps-cloud-manager/v1/{home}/getOutdoorMeterCount'),
  getWasteDetailByType: post('/apps-cloud-manager/v1/{home}/getWasteDetailByType'),
  postIsSmartSchExist: post('/apps-cloud-manager/v1/{home}/isSmartSchExist'),
  postModifyTempOrDevice: post('/apps-cloud-manager/v1/{home}/modifyTempOrDevice'),
  postModifyTimeOrDevice: post('/apps-cloud-manager/v1/{home}/modifyTimeOrDevice'),
  updateElectricityPrice: replace('/apps-cloud-manager/v1/{home}/updateElectricityPrice'),

  // Projects, statistics and visualisation
  postContractRealtimeContractStatistic: post('/apps-cloud-manager/v1/device-app/contract/realtime-contract-statistic'),
  getUserSetRangeList: get('/apps-cloud-manager/v1/permission/user/set/range/list'),
  postIsV4ProjectWithAmmeter: post('/apps-cloud-manager/v1/project/isV4ProjectWithAmmeter'),
  getEnergyYesterdayStatistic: get('/apps-cloud-manager/v1/project/stat/project-energy-stat-v3'),
  postPowerMonthOrYearStat: post('/apps-cloud-manager/v1/project/visualization/app/power/month-or-year-stat'),

  // Reports
  postReportSubmit: change('/apps-cloud-manager/v1/basic/data/export/submit'),
  getReportListV3: get('/apps-cloud-manager/v1/monthlyReport/report-list-v3'),
  getReportYearMonthList: get('/apps-cloud-manager/v1/semiAnnualReport/report-year-month-list'),

  // Properties
  getDemoUser: get('/apps-cloud-manager/v1/property/getIgnoreAuthProperty', {
    fixed: { keys: 'biz.ignore.demo.account,biz.ignore.demo.password' },
  }),
  getProperty: get('/apps-cloud-manager/v1/property/getProperty', {
    fixed: {
      keys: 'biz.tenant.authentication.remind,biz.tenant.authentication.remind.closed,biz.tenant.authentication.deadline',
    },
  }),

  // Devices
  deviceNameUpdate: replace('/apps-cloud-manager/v1/device/deviceNameUpdate'),
  listVrfSelect: get('/apps-cloud-manager/v1/device/listVrfSelect'),
  queryDeviceCommandResultV2: get('/apps-cloud-manager/v1/device/queryDeviceCommandResultV2'),

  // Home data and reminders
  setRemindStatus: change('/apps-cloud-manager/v1/helper/setRemindStatus', { method: 'GET' }),
  getHolidayList: get('/apps-cloud-manager/v1/homepage/holiday-list'),
  postSaveReadFault: post('/apps-cloud-manager/v1/homepage/saveReadFault'),

  // Areas
  areaTree: get('/apps-cloud-manager/v1/systemArea/areaTree'),

  // Push client registration
  deleteClientId: post('/apps-cloud-manager/v1/virtual-power-plants/exit'),
  saveOrUpdateClientId: post('/apps-cloud-manager/v1/virtual-power-plants/saveOrUpdate'),

  // Chiller control
  postChillerControl: change('/apps-cloud-manager/v1/app/chiller/control/exeControlAction'),
  postChillerControlActionList: post('/apps-cloud-manager/v1/web/chiller/control/actionList'),
  postChillerCheckControlAuth: post('/apps-cloud-manager/v1/web/chiller/control/checkControlAuth'),
  postQueryControlCommandPwd: post('/apps-cloud-manager/v1/web/chiller/control/getPwd'),
  postSetControlCommandPwd: change('/apps-cloud-manager/v1/web/chiller/control/saveOrUpdatePwd'),
  postChillerSendControlAuth: change('/apps-cloud-manager/v1/web/chiller/control/sendControlAuth'),
}
