import { api } from '@/api/client'
import { isDomestic } from '@/config/build'
import { relaunch, top } from '@/shell/stack'
import { session } from '@/store/session'

/** whom the app has asked about since it started */
let asked: string | undefined

/** Shows what shortcuts are good for to whoever has not seen it yet. Its end leads back to the home. */
export async function guideToShortcuts(): Promise<void> {
  const who = session.user.value?.userId
  if (!isDomestic || !who || asked === who) return
  asked = who
  const home = top()
  const ask = api.getQuickControlHasGuidance({ guidanceCode: 'app-quick_control' }, { quiet: true })
  const answer = await ask.catch(() => undefined)
  if (answer?.data === false && top() === home) relaunch('pages/guide/quickControl/index')
}
