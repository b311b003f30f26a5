import { change, get, paged, post, remove } from './row'

/** Lifts. */
export const lift = {
  // Devices, live data, events and repairs
  callLiftTo: change('/apps-cloud-manager/v1/lift-app/call/innerCall'),
  cancelLiftRepair: remove('/apps-cloud-manager/v1/lift-app/device/cancelLiftRepair'),
  queryLiftDeviceStatus: post('/apps-cloud-manager/v1/lift-app/device/deviceStatistics'),
  getCurrentLiftFaultPage: paged(post('/apps-cloud-manager/v1/lift-app/device/findEffectiveFaultList'), 10),
  getLiftEventTypes: post('/apps-cloud-manager/v1/lift-app/device/findEventTypes'),
  liftCountByCate: post('/apps-cloud-manager/v1/lift-app/device/findFaultTypes'),
  getLiftHomeEventList: post('/apps-cloud-manager/v1/lift-app/device/findLiftEventAndFaultList'),
  getLiftEventPage: paged(post('/apps-cloud-manager/v1/lift-app/device/findLiftEventList'), 10),
  getLiftDeviceListStatus: post('/apps-cloud-manager/v1/lift-app/device/findLiftRealList', {
    only: 'currentProjectCode',
  }),
  getLiftDeviceList: paged(
    post('/apps-cloud-manager/v1/lift-app/device/getDeviceList', { only: 'currentProjectCode' }),
    20,
  ),
  getLiftRepairList: paged(post('/apps-cloud-manager/v1/lift-app/device/pageRepairs'), 10),
  getLiftDetailForProperty: post('/apps-cloud-manager/v1/lift-app/device/property', { only: 'currentProjectCode' }),
  getLiftRealData: post('/apps-cloud-manager/v1/lift-app/device/realData', { only: 'currentProjectCode' }),
  liftServiceOrder: change('/apps-cloud-manager/v1/lift-app/device/submitLiftRepair'),

  // Inspection plan
  getLiftPlanList: post('/apps-cloud-manager/v1/lift-app/order/list'),
  getLiftLastPlan: post('/apps-cloud-manager/v1/lift-app/order/listByLately'),
  getLiftProgressList: paged(post('/apps-cloud-manager/v1/lift-app/order/progressList'), 10),

  // Lift service
  getLiftArea: get('/apps-lift/service-smart/address/queryByCode'),
}
