import type { User } from '@/api/calls/account'
import type { Project } from '@/api/calls/project'
import { stored, storedHere } from '@/shell/storage'
import { kinds, type KindId } from '@/config/kinds'

/** What the phone remembers from one start to the next: the session, the project and the user's choices. */

export type { Project }

export const sessionToken = stored<string>('Sso-Session')
export type Centre = 'en' | 'eu'
export const serviceCentre = stored<Centre>('currentServiceCenter')
// two windows of a browser may look at two buildings; each learns by itself that the user has changed the company
export const userRecord = storedHere<User>('user_info')
export const currentProject = storedHere<Project>('project_info')
export const kindKey = storedHere<KindId>('device_type', (value) => Object.hasOwn(kinds, String(value)))
export const modelKey = storedHere<'ywmodel' | 'nhmodel'>('model_type')
/** "1" makes every call return a refused answer instead of failing. The app never sets it; each start removes it. */
export const passRefusedKey = stored<string>('returnResp')
