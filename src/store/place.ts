import { watch } from 'vue'
import { sessionToken } from './keys'
import { session } from './session'

const parts = () =>
  [sessionToken.get(), session.user.value?.currentTenantId, session.project.value?.id].map((one) => String(one ?? ''))

/**
 * Gives whether the user still stands where they do now: with this session, for this company, in this project. Who only
 * learns which one it is has not moved.
 */
export function standing(): () => boolean {
  const before = parts()
  return () => parts().every((part, i) => part === before[i] || !before[i])
}

/** Calls `act` whenever the user has moved. */
export function whenMoved(act: () => unknown) {
  let stays = standing()
  watch(parts, () => {
    const moved = !stays()
    stays = standing()
    if (moved) act()
  })
}
