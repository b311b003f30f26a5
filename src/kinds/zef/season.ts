import { shallowRef } from 'vue'
import type { LockStatistic } from '@/api/calls/home'
import { api } from '@/api/client'
import { telling } from '@/store/units'
import type { TextKey } from '@/locale'
import type { Project } from '@/store/keys'

/**
 * When a season ends, units that are locked in its mode can no longer follow the weather. The cloud then asks to undo
 * these locks, all in one command.
 */
interface Season {
  projectId: string
  /** the `lockMode` of these units: "1" only cools, "2" only heats */
  locked: '1' | '2'
  count: number
}
export const seasonEnding = shallowRef<Season>()

export function remindOfSeason(statistic: LockStatistic, { id: projectId }: Project) {
  if (!statistic.executionMetadataNotifyToUnLockMode) seasonEnding.value = undefined
  else if (statistic.seasonType === 'heatingChangeToCooling')
    seasonEnding.value = { projectId, locked: '2', count: statistic.lockModeForHeating ?? 0 }
  else seasonEnding.value = { projectId, locked: '1', count: statistic.lockModeForCooling ?? 0 }
}

/** What can be done with these units: `to` is their new `lockMode`; without it the reminder is switched off. */
export const ways: Readonly<Record<Season['locked'], readonly { to?: string; text: TextKey }[]>> = {
  1: [
    { to: '0', text: 'page.zef.transitionalSeason.unlockCool' },
    { to: '3', text: 'page.zef.transitionalSeason.lockFan' },
    { to: '2', text: 'page.zef.transitionalSeason.lockHeat' },
    { text: 'page.zef.transitionalSeason.unNotice' },
  ],
  2: [
    { to: '0', text: 'page.zef.transitionalSeason.unlockHeat' },
    { to: '3', text: 'page.zef.transitionalSeason.lockFan' },
    { to: '1', text: 'page.zef.transitionalSeason.lockCool' },
    { text: 'page.zef.transitionalSeason.unNotice' },
  ],
}

/** Commands every unit of the project with that lock; the cloud finds them by the filter. */
export function settleSeason({ projectId, locked }: Season, to: string) {
  const all = {
    controls: [{ name: 'lockMode', value: to }],
    deviceType: 'indoor',
    projectId,
    repeatCheck: false,
    isAll: 1 as const,
    query: true,
    nidList: ['-1'],
    esSearchReq: [{ esSearchReqName: 'lockMode', esSearchReqValue: locked }],
    pageIndex: 1,
    pageSize: 100,
    cardView: true,
    origin: '2',
  }
  return telling(api.batchDeviceControl(all))
}
