import { computed, ref, shallowRef } from 'vue'
import type { AppVersion } from '@/api/calls/user'
import { api } from '@/api/client'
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
  const latest = shallowRef<AppVersion>()
  const newer = computed(() => Number(latest.value?.internalVersion) > manifest.versionCode)
  const forced = computed(() => latest.value?.upgrade === '1')
  const open = ref(false)

  async function check() {
    const { system = '' } = await device()
    const ask = { appId: 'quon-vom-app', channelId: CHANNELS[system] }
    const { data } = await api.appUseGetLatest(ask, { quiet: true })
    if (!data) return
    latest.value = data
    if (!newer.value || opens === 'none') return
    if (forced.value || (opens === 'any' && Date.now() > (quietUntil.get() ?? 0))) {
      quietUntil.remove()
      open.value = true
    }
  }
  return { latest, newer, forced, open, check }
}
