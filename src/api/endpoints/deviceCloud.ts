import { change, get, paged, remove, replace } from './row'

/** Projects, gateways and areas as the device cloud keeps them. */
export const deviceCloud = {
  // Projects, gateways and devices
  getUnArchivedGateway: get('/apps-device-cloud/v1/device/getUnArchivedGateway'),
  addDeviceBySn: change('/apps-device-cloud/v1/project/addDevice'),
  createTenantAndProject: change('/apps-device-cloud/v1/project/createTenantAndProject'),
  deleteDeviceBySn: remove('/apps-device-cloud/v1/project/deleteDevice'),
  getProjectInfoById: get('/apps-device-cloud/v1/project/getById'),
  getGatewaySnList: get('/apps-device-cloud/v1/project/getGatewaySnList'),
  updateDeviceFaultContact: replace('/apps-device-cloud/v1/project/updateDeviceFaultContact'),

  // Countries, areas and dictionaries
  getProjectScenceList: get('/apps-device-cloud/v1/dict/getDictList', { fixed: { categoryCode: 'PROJECT_SCENE' } }),
  getCityList: get('/apps-device-cloud/v1/systemArea/countryAreaTree'),
  getCountryList: get('/apps-device-cloud/v1/systemArea/listCountries'),

  // SIM traffic
  queryDeviceFlowList: paged(get('/apps-device-cloud/v1/sim/traffic/page'), 10),

  // Diagnosis history
  getDeviceHistory: get('/apps-device-cloud/biz/modularity/project93/getDeviceHistory', {
    only: 'domestic',
    fixed: {
      index:
        'resfdd_healthScore,resfdd_healthDetail,resfdd_chScore,resfdd_evapScore,resfdd_condScore,resfdd_cmpScore,resEnergy_totalEnergy,resfdd_COP',
    },
  }),
  getDeviceHistoryAlarm: get('/apps-device-cloud/biz/modularity/project93/getDeviceHistoryAlarm', {
    fixed: { type: 'fddWarn', pageNo: 1, pageSize: 1000, latest: true },
  }),
}
