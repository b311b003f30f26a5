import { needed, useChange } from '@/api/change'
import { api } from '@/api/client'
import { ownTenantChange } from '@/features/account/keys'
import { currentCounts } from '@/features/projects/projects'
import { tabs } from '@/shell/stack'
import { session } from '@/store/session'

const FAULT_TAB = 3

/** After this the app looks anew for a project to stand in. */
export function forgetProject() {
  session.setProject(undefined)
  currentCounts.remove()
}

/** The user works for another company now: nothing on the phone points into the one before. */
export function arriveIn(tenantId: string) {
  const user = session.user.value
  if (user) session.setUser({ ...user, currentTenantId: tenantId })
  tabs.badge(FAULT_TAB)
  forgetProject()
  session.setModel('ywmodel')
  session.setKind(undefined)
}

/**
 * Changes the user's tenant. The cloud announces the change, which the user need not be told since they have made it
 * here.
 */
export async function moveToTenant(tenantId: string): Promise<void> {
  ownTenantChange.now = true // the announcement may come before the answer
  try {
    needed(await useChange(api.changeTenant, { again: true }).run({ tenantId }))
    arriveIn(tenantId) // a late announcement then names the current tenant, and is ignored
  } finally {
    ownTenantChange.now = false // else the next change made elsewhere would pass unseen
  }
}
