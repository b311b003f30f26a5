import { change, get, post, remove } from './row'

/** Lifts. */
export const lift = {
  // Devices, live data, events and repairs
  callLiftTo: change('/apps-cloud-manager/v1/lift-app/call/innerCall'),
  cancelLiftRepair: remove('/apps-cloud-manager/v1/lift-app/device/cancelLiftRepair'),
  queryLiftDeviceStatus: post('/apps-cloud-manager/v1/lift-app/device/deviceStatistics'),
  getCurrentLiftFaultPage: post('/apps-cloud-manager/v1/lift-app/device/findEffectiveFaultList'),
  getLiftEventTypes: post('/apps-cloud-manager/v1/lift-app/device/findEventTypes'),
  liftCountByCate: post('/apps-cloud-manager/v1/lift-app/device/findFaultTypes'),
  getLiftHomeEventList: post('/apps-cloud-manager/v1/lift-app/device/findLiftEventAndFaultList'),
  getLiftEventPage: post('/apps-cloud-manager/v1/lift-app/device/findLiftEventList'),
  getLiftDeviceListStatus: post('/apps-cloud-manager/v1/lift-app/device/findLiftRealList', {
    only: 'currentProjectCode',
  }),
  getLiftDeviceList: post('/apps-cloud-manager/v1/lift-app/device/getDeviceList', { only: 'currentProjectCode' }),
  getLiftRepairList: post('/apps-cloud-manager/v1/lift-app/device/pageRepairs'),
  getLiftDetailForProperty: post('/apps-cloud-manager/v1/lift-app/device/property', { only: 'currentProjectCode' }),
  getLiftRealData: post('/apps-cloud-manager/v1/lift-app/device/realData', { only: 'currentProjectCode' }),
  liftServiceOrder: change('/apps-cloud-manager/v1/lift-app/device/submitLiftRepair'),

  // Inspection plan
  getLiftPlanList: post('/apps-cloud-manager/v1/lift-app/order/list'),
  getLiftLastPlan: post('/apps-cloud-manager/v1/lift-app/order/listByLately'),
  getLiftProgressList: post('/apps-cloud-manager/v1/lift-app/order/progressList'),

  // Lift service
  getLiftArea: get('/apps-lift/service-smart/address/queryByCode'),
}
