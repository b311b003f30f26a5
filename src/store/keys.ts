import type { User } from '@/api/calls/account'
import type { Project } from '@/api/calls/project'
import { stored } from '@/shell/storage'
import type { KindId } from '@/config/kinds'

/** What outlives the app and belongs to nobody else: the session, the project and the user's choices. */

export type { Project }

export const userRecord = stored<User>('user_info')
export const sessionToken = stored<string>('Sso-Session')
export type Centre = 'en' | 'eu'
export const serviceCentre = stored<Centre>('currentServiceCenter')
export const currentProject = stored<Project>('project_info')
export const kindKey = stored<KindId>('device_type')
export const modelKey = stored<'ywmodel' | 'nhmodel'>('model_type')
/** "1" hands every refused answer back; only older callers set it, so it never survives a start */
export const passRefusedKey = stored<string>('returnResp')
