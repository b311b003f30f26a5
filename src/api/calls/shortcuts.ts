import type { ControlItem } from './control'
import type { GroupNode } from './devices'
import type { Id } from './envelope'
import type { Project } from './project'

/** A named command for a fixed set of units. */
export interface QuickControl {
  id: Id
  projectId: string
  name: string
  /** one of the icon ids */
  icon: string
  remark?: string
  /** "ON": stands on the home page */
  onOff: 'ON' | 'OFF'
  /** the command in words, made when it was saved */
  summary?: string
  /** 1, together with `origin` 1: provided by the cloud in every project, for all its units */
  isAll?: 0 | 1
  origin?: 0 | 1
  /** false: it also commands devices that the user does not reach, or tells them what the user may not */
  editable?: boolean
  /** those that the caller reaches */
  deviceNids?: string[]
  /** JSON: the command items */
  context?: string
}

export interface QuickControlDetail extends QuickControl {
  /** in the order of `deviceNids` */
  deviceSns: string[]
  /** the groups with only these units */
  deviceTree: GroupNode[]
  /** its project, and the company that this belongs to, if the user works for another one now */
  project?: Project
  company?: string
}

export interface QuickControlForm extends Pick<QuickControl, 'projectId' | 'name'> {
  icon?: string
  remark?: string
  onOff?: 'ON' | 'OFF'
  summary?: string
  /** the command in short */
  ordername?: string
  /** the cloud knows by itself which shortcuts are for all units */
  isAll?: 0 | 1
  deviceNids: string[]
  deviceSns?: string[]
  propertyList: ControlItem[]
}

export interface ShortcutCalls {
  /** in the order in which they are shown */
  postQuickControlList(ask: { projectId: string; onOff?: 'ON' | 'OFF' }): QuickControl[]
  postQuickControlGetById(ask: { quickControlId: Id }): QuickControlDetail
  /** runs the shortcut */
  postQuickControlAction(ask: { quickControlId: Id }): unknown
  postQuickControlAdd(ask: QuickControlForm): QuickControl
  /** fields that are not sent stay as they are */
  postQuickControlUpdate(ask: { id: Id } & Partial<QuickControlForm>): unknown
  /** a text in the answer is to be shown to the user */
  postQuickControlSetOnOff(ask: { projectId: string; id: Id; onOff: 'ON' | 'OFF' }): string | null
  postQuickControlDelete(ids: Id[]): unknown
  /** some of a project's shortcuts in their new order; the others keep their places */
  postQuickControlSort(ids: Id[]): unknown
  /** whether another shortcut of the project has this name */
  getQuickControlIsSameName(ask: { name: string; projectId: string; quickControlId?: Id }): boolean
}
