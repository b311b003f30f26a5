import { sessionToken } from './keys'
import { session } from './session'

/** Where the user stands: signed in as whom, for which company, in which project. An answer holds only where it was asked. */
export const standing = () =>
  [sessionToken.get(), session.user.value?.currentTenantId, session.project.value?.id].map(String).join(' ')
