/** Everything that somebody may be allowed to do, with the codes by which the cloud knows it. */
export const rights = {
  setLocks: ['app-zef-device-indoorList_advanceControl', 'DeviceMagege-device-indoorList_advanceControl'],
  lockFan: ['DeviceManage-device-indoorList-deviceFanSpeedLock'],
  lockPower: ['app-zef-device-indoorList-deviceOnOffLock', 'DeviceManage-device-indoorList-deviceOnOffLock'],
  changeGroups: ['app-zef-device-group', 'DeviceMagege-device-indoorGroup_editDeviceGroup'],
  nameUnits: ['app-zef-device-edit', 'DeviceMagege-device-indoorGroup_editDeviceName'],

  controlChillers: ['waterDevice-control'],
  switchChillers: ['waterDevice-control-onOff'],
  setChillers: ['waterDevice-control-basic'],
  diagnoseChillers: ['app-water-fault-diagnosis'],

  askAssistant: ['velacor-aiChat'],
  openEnergyHome: ['velacor_energyModel'],
  planSwitchOff: ['velacor_createSmartSchedule'],
  lockTemperatures: ['velacor_energyBatchControl'],

  managePeople: ['/auth-center'],
  editRoles: ['authCenter_edit'],
  removePeople: ['authCenter_remove'],
} as const satisfies Record<string, readonly [string, ...string[]]>

export type Right = keyof typeof rights
export const allRights = Object.keys(rights) as Right[]
