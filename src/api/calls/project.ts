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
  /** codes of what the user may do with some of its devices at least */
  rights?: readonly string[]
  /** codes of what the user may do with the whole of it */
  rightsForAll?: readonly string[]
  /** integrated projects: the types that they hold */
  collectionTypeList?: string[]
}
