import { stored } from '@/shell/storage'
import type { KindId } from '@/config/kinds'

/** What outlives the app and belongs to nobody else: the session, the project and the user's choices. */

/** The current project, as the cloud tells it; these fields are read everywhere. */
export interface Project {
  id: string
  code: string
  name: string
  projectType: string | number
  projectScene?: string | number
  areaName?: string
  areaId?: string
  gmtZoneId?: string
  origin?: number
}

export const sessionToken = stored<string>('Sso-Session')
export const serviceCentre = stored<'en' | 'eu'>('currentServiceCenter')
export const currentProject = stored<Project>('project_info')
export const kindKey = stored<KindId>('device_type')
export const modelKey = stored<'ywmodel' | 'nhmodel'>('model_type')
/** "1" hands every refused answer back; only older callers set it, so it never survives a start */
export const passRefusedKey = stored<string>('returnResp')
