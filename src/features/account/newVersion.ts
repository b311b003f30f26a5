import { computed, ref } from 'vue'
import type { AppVersion } from '@/api/calls/user'
import { api } from '@/api/client'
import { useLoad } from '@/api/load'
import { manifest } from '@/config/build'
import { device } from '@/shell/phone/device'
import { stored } from '@/shell/storage'

/** Until when the homes no longer offer a version that the user has put off. */
const quietUntil = stored<number>('showNewVersionTime')
const DAY = 86_400_000
const CHANNELS: Record<string, number | undefined> = { ios: 2, android: 4 }

export const putOff = (days: number) => quietUntil.set(Date.now() + days * DAY)

/** Which newer versions are offered without being asked for: any that was not put off, forced ones only, or none. */
export type Opens = 'any' | 'forced' | 'none'

/** Looks for a newer version than the installed one. */
export function useNewVersion(opens: Opens) {
  async function ask() {
    const { system = '' } = await device()
    return api.appUseGetLatest({ appId: 'quon-vom-app', channelId: CHANNELS[system] }, { quiet: true })
  }
  function offer(version?: AppVersion) {
    if (!version || !newer.value || opens === 'none') return
    if (forced.value || (opens === 'any' && Date.now() > (quietUntil.get() ?? 0))) {
      quietUntil.remove()
      open.value = true
    }
  }
  // homes ask when they open and are pulled down
  const { data: latest, run: check } = useLoad(ask, undefined, { once: opens === 'any', take: offer })
  const newer = computed(() => Number(latest.value?.internalVersion) > manifest.versionCode)
  const forced = computed(() => latest.value?.upgrade === '1')
  const open = ref(false)

  return { latest, newer, forced, open, check }
}
