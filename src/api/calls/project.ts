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
  /** chillers and air compressors: the oldest date with data */
  deviceEarliestCreateTime?: string
  /** codes of what the user may do with at least some of its devices */
  rights?: readonly string[]
  /** codes of what the user may do with all of its devices */
  rightsForAll?: readonly string[]
  /** integrated projects: the types that they hold */
  collectionTypeList?: string[]
}
