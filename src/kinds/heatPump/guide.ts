import { api } from '@/api/client'
import { isDomestic } from '@/config/build'
import { open } from '@/shell/stack'
import { session } from '@/store/session'

/** The cloud remembers under this name who has seen the guide. */
export const GUIDE = 'app_heatpump_guide_20250212'

/** the user for whom the cloud was last asked: it is asked once per start of the app */
let askedFor: string | undefined

/** Shows the guide to those who have not seen it, and says whether it does. */
export async function offerGuide(): Promise<boolean> {
  const userId = session.user.value?.userId
  if (!isDomestic || userId === askedFor) return false
  askedFor = userId
  const answer = await api.getQuickControlHasGuidance({ guidanceCode: GUIDE }).catch(() => undefined)
  const isNew = answer?.data === false
  if (isNew) open('pages/guide/heatpump/index')
  return isNew
}
