/** Every right, with the cloud's codes for it: any one of them grants it. `guards.ts` lists the calls that need it. */
export const rights = {
  setLocks: { codes: ['app-zef-device-indoorList_advanceControl', 'DeviceMagege-device-indoorList_advanceControl'] },
  lockFan: { codes: ['DeviceManage-device-indoorList-deviceFanSpeedLock'] },
  lockPower: { codes: ['app-zef-device-indoorList-deviceOnOffLock', 'DeviceManage-device-indoorList-deviceOnOffLock'] },
  changeGroups: { codes: ['app-zef-device-group', 'DeviceMagege-device-indoorGroup_editDeviceGroup'] },
  nameUnits: { codes: ['app-zef-device-edit', 'DeviceMagege-device-indoorGroup_editDeviceName'] },

  controlChillers: { codes: ['waterDevice-control'] },
  switchChillers: { codes: ['waterDevice-control-onOff'] },
  setChillers: { codes: ['waterDevice-control-basic'] },
  diagnoseChillers: { codes: ['app-water-fault-diagnosis'] },

  askAssistant: { codes: ['velacor-aiChat'] },
  openEnergyHome: { codes: ['velacor_energyModel'] },
  planSwitchOff: { codes: ['velacor_createSmartSchedule'] },
  lockTemperatures: { codes: ['velacor_energyBatchControl'] },

  managePeople: { codes: ['/auth-center'] },
  editRoles: { codes: ['authCenter_edit'] },
  removePeople: { codes: ['authCenter_remove'] },
} as const satisfies Record<string, { codes: readonly [string, ...string[]] }>

/**
 * The union of the table's keys. `satisfies` checks the entries without widening the keys to
 * `string`, so a misspelt right such as 'setLock' does not compile, and a new entry joins the type
 * by itself.
 */
export type Right = keyof typeof rights
/**
 * `Object.keys` is typed as `string[]`, hence the cast, which holds because the keys come from the
 * literal above. A right added there is therefore also looked for by the test, which fails until
 * some page names it.
 */
export const allRights = Object.keys(rights) as Right[]
