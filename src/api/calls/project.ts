/** A project, as the cloud tells it; these fields are read everywhere. */
export interface Project {
  id: string
  code: string
  name: string
  projectType: string | number
  projectScene?: string | number
  areaName?: string
  areaId?: string
  areaCode?: string
  gmtZoneId?: string
  origin?: number
  /** of chillers and air compressors: since when there is something to look back at */
  deviceEarliestCreateTime?: string
  /** whether the user may change the groups, which belong to everybody in the project */
  mayChangeGroups?: boolean
  /** whether the user may name any of its devices */
  mayNameAll?: boolean
  /** integrated projects: the types that they hold */
  collectionTypeList?: string[]
}
