import type { UnitListAsk } from './devices'

/** One command: what is to be set to which value. */
export interface ControlItem {
  name: string
  value: string | number
}

export interface Limit {
  min?: number | string
  max?: number | string
  step?: number | string
}

/** What a unit, or a scene, can be told to do. */
export interface ActionItem {
  name: string
  value?: string | number
  propertyEnums?: { val: string; key?: string; desc: { i18n?: string; cn?: string; en?: string } }[]
  limit?: Limit
  /** what is allowed here while another item has a certain value */
  relateCtrl?: {
    fromCtrlName: string
    value: { masterValue: string; slaveValue?: string[]; limit?: Limit }[]
  }[]
  /** JSON: which lock forces which value on this item */
  lockConfig?: string
  /** shown only if this condition holds for the unit; `features/control/editor.ts` reads it */
  showRuleScript?: string
  isShow?: boolean
  unit?: string
}

export interface ActionRecord {
  status: 'WAITING' | 'PROCESSING' | 'SUCCESS' | 'FAIL' | 'PARTIAL_FAIL'
  reason?: string
}

/** One command to many units. */
export interface BatchCommand {
  controls: ControlItem[]
  deviceType: string
  projectId: string
  nidList: string[]
  repeatCheck: boolean
  /** 1: all units that match the filter fields sent along, instead of the listed ones */
  isAll: 0 | 1
  query?: boolean
}

export interface ControlCalls {
  getListDeviceAction(ask: { nid: string }): ActionItem[]
  getListDeviceActionByScene(ask: { scene: string }): ActionItem[]
  postSingleControlLockConflictCheck(ask: { nid: string; controls: ControlItem[] }): {
    isConflict: boolean
    conflictDesc?: string
  }
  /** answers with the id of the record that tells how it goes on */
  deviceControl(ask: { controls: ControlItem[]; deviceType: string; nid: string; projectId: string }): string
  getActionTaskRecord(ask: { recordId: string }): ActionRecord
  /** answers with the id of the task, in which every unit has a record of its own */
  batchDeviceControl(ask: BatchCommand & Partial<UnitListAsk>): string
}
