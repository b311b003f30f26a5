import { change, get, paged, post, replace } from './row'

/** The virtual power plant. */
export const powerPlant = {
  // Project participation and tasks
  getByProjectCode: get('/apps-virtual-power-plant/v1/app/getByProjectCode'),
  pageTaskByProject: paged(get('/apps-virtual-power-plant/v1/app/pageTaskByProject')),
  projectTaskDetail: get('/apps-virtual-power-plant/v1/app/projectTaskDetail'),
  functionEnabled: get('/apps-virtual-power-plant/v1/project/functionEnabled'),
  saveZefLastgetById: get('/apps-virtual-power-plant/v1/schedule/getById'),
  getByEvtId: get('/apps-virtual-power-plant/v1/task/getByEvtId'),
  reject: change('/apps-virtual-power-plant/v1/task/reject'),

  // Areas
  getByCode: get('/apps-virtual-power-plant/v1/area/getByCode'),
  getAreaSelectByLevel: get('/apps-virtual-power-plant/v1/area/provinceSelect'),

  // Subsidies
  bonusDetail: paged(post('/apps-virtual-power-plant/v1/bonus/detail')),
  getTaskBonus: post('/apps-virtual-power-plant/v1/bonus/getTaskBonus'),
  bonusTotal: get('/apps-virtual-power-plant/v1/bonus/total'),

  // Agreements
  contractPage: paged(post('/apps-virtual-power-plant/v1/contract/page')),

  // Contracted devices
  getProjectConsInfo: get('/apps-virtual-power-plant/v1/device/getProjectConsInfo'),
  listDevice: post('/apps-virtual-power-plant/v1/device/listDevice'),
  listDeviceGroup: post('/apps-virtual-power-plant/v1/device/listDeviceGroup'),
  modificationInfo: post('/apps-virtual-power-plant/v1/device/modificationInfo'),
  updateContractedDevice: replace('/apps-virtual-power-plant/v1/device/updateContractedDevice'),

  // Task feedback
  getCurrentTaskInfoUsingGET: get('/apps-virtual-power-plant/v1/feedback/currentTaskInfo'),
  getTaskInfoByNid: get('/apps-virtual-power-plant/v1/feedback/getTaskInfoByNid'),
  feedbackSubmit: change('/apps-virtual-power-plant/v1/feedback/submit'),

  // Notifications
  getConfig: get('/apps-virtual-power-plant/v1/notify/getConfig'),
  listUser: get('/apps-virtual-power-plant/v1/notify/listUser'),
  updateConfig: change('/apps-virtual-power-plant/v1/notify/updateConfig'),
  updateNotifyUser: replace('/apps-virtual-power-plant/v1/notify/updateNotifyUser'),
}
