import { api } from '@/api/client'
import { ownTenantChange } from '@/features/account/keys'
import { session } from '@/store/session'

/** Changes the tenant from within the app, so that the cloud's announcement of it is no news to the user. */
export async function moveToTenant(tenantId: string): Promise<void> {
  ownTenantChange.now = true // the announcement may come before the answer
  try {
    await api.changeTenant({ tenantId })
    const user = session.user.value
    if (user) session.setUser({ ...user, currentTenantId: tenantId }) // a late announcement tells nothing new
  } finally {
    ownTenantChange.now = false // else the next change made elsewhere would pass unseen
  }
}
