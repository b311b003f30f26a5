import { needed, useChange } from '@/api/change'
import { api } from '@/api/client'
import { ownTenantChange } from '@/features/account/keys'
import { session } from '@/store/session'

/**
 * Changes the user's tenant. The cloud announces the change, which the user need not be told since they have made it
 * here.
 */
export async function moveToTenant(tenantId: string): Promise<void> {
  ownTenantChange.now = true // the announcement may come before the answer
  try {
    needed(await useChange(api.changeTenant, { again: true }).run({ tenantId }))
    const user = session.user.value
    // a late announcement then names the current tenant, and is ignored
    if (user) session.setUser({ ...user, currentTenantId: tenantId })
  } finally {
    ownTenantChange.now = false // else the next change made elsewhere would pass unseen
  }
}
