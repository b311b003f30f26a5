import { shallowRef } from 'vue'
import type { LockStatistic } from '@/api/calls/home'
import { api } from '@/api/client'
import { allRows } from '@/api/pages'
import { commandUnits } from '@/features/control/send'
import type { TextKey } from '@/locale'
import type { Project } from '@/store/keys'

/**
 * When a season ends, units that are locked in its mode can no longer follow the weather. The cloud then asks to undo
 * these locks.
 */
interface Season {
  projectId: string
  /** the `lockMode` of these units: "1" only cools, "2" only heats */
  locked: '1' | '2'
}
export const seasonEnding = shallowRef<Season>()

export const remindOfSeason = (statistic: LockStatistic, { id: projectId }: Project) =>
  void (seasonEnding.value = statistic.executionMetadataNotifyToUnLockMode
    ? { projectId, locked: statistic.seasonType === 'heatingChangeToCooling' ? '2' : '1' }
    : undefined)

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

/** the units that still have that lock */
export const lockedUnits = ({ projectId, locked }: Season) =>
  allRows(api.getDeviceList, {
    projectId,
    deviceType: 'indoor',
    esSearchReq: [{ esSearchReqName: 'lockMode', esSearchReqValue: locked }],
  })

/** Gives the named units another lock, or none, unless somebody has done so meanwhile. */
export async function settleSeason(season: Season, units: readonly { nid: string }[], to: string) {
  const still = new Set((await lockedUnits(season)).map(({ nid }) => nid))
  const meant = units.filter(({ nid }) => still.has(nid))
  if (meant.length) await commandUnits(meant, { deviceType: 'indoor', controls: [{ name: 'lockMode', value: to }] })
}
