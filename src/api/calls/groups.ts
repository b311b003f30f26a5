/** The words for the levels of a project's groups: building, floor, room … */
export interface GroupTemplate {
  id?: string
  templateName: string
  levelOne: string
  levelTwo: string
  levelThree: string
  /** comes with the cloud and cannot be changed */
  default?: boolean
  /** the one in use */
  selected?: boolean
}

export interface TemplateCalls {
  getGroupListTemplate(): GroupTemplate[]
  getDefaultTmp(): GroupTemplate | null
  setDefaultTmp(ask: { id: string }): unknown
  removeGroupListTemplate(ask: { id: string }): unknown
  addGroupListTemplate(ask: GroupTemplate): unknown
  updateGroupTemplate(ask: GroupTemplate): unknown
}
