/*
 * Plays random taps and filter changes on a list of units whose answers come late, and keeps its
 * own record of what the taps should have ticked. After each round the list, the ticks shown and
 * the units that a command reaches in the local cloud have to agree with that record and with the
 * filter. The kinds share one cloud and one series of random numbers.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import type { IndoorUnit } from '@/api/calls/devices'
import { api } from '@/api/client'
import { build } from '@/config/build'
import { emptyFilter, listOf, type Filter } from '@/features/airUnits/airUnits'
import { isSwitchable } from '@/features/airUnits/unit'
import { useDeviceList } from '@/features/devices/deviceList'
import { useSelection } from '@/features/devices/selection'
import { sessionToken } from '@/store/keys'
import { session } from '@/store/session'
import { getPasswordByRSA } from '@/utils/password'
import { startCloud } from '../../cloud/main'
import { PASSWORD } from '../../cloud/seed'
import { units as fanCoils } from './fengjipanguan/devices'
import { units as indoorUnits } from './zef/devices'

let cloud: Awaited<ReturnType<typeof startCloud>>
const real = globalThis.fetch
let seed = 7
/**
 * A Lehmer generator: the fixed start gives the same series of numbers in each run. The first step
 * makes 7 × 48271 = 337897, for which `dice(5)` is 2. The products stay far below 2^53, so no
 * digit is lost.
 */
const dice = (sides: number) => (seed = (seed * 48271) % 2147483647) % sides

beforeAll(async () => {
  cloud = await startCloud()
  // answers come late and in any order
  vi.stubGlobal('fetch', async (url: string, init: RequestInit) => {
    const { signal: _signal, ...rest } = init // jsdom's signal, which the `fetch` of Node does not take
    // The last character of the cloud's address is cut off because the path after the origin
    // brings its own slash.
    const answer = await real(url.replace(location.origin, cloud.url.slice(0, -1)), rest)
    // Waits 0 to 11 ms once the cloud has answered, so that a later question can overtake an
    // earlier one.
    await new Promise((resolve) => setTimeout(resolve, dice(12)))
    return answer
  })
})
afterAll(() => cloud.close())

async function enter(who: string, projectId: string) {
  const form = { ...getPasswordByRSA(PASSWORD, build.RSA_PUBLIC_KEY), personalEmail: `${who}@velacor.example` }
  sessionToken.set((await api.loginByAccount(form)).data!)
  session.setProject((await api.queryProjectById({ projectId })).data!)
}

/**
 * Entries that clear a field stand beside those that set it, so a round widens the list as well as
 * narrowing it.
 */
const filters = (group: string | number): readonly Partial<Filter>[] => [
  { status: '1' },
  { status: '3' },
  { status: '2' },
  { status: '' },
  { name: 'office' },
  { name: '' },
  { name: '1.0' },
  { locks: ['isLockCoolingTempLower'] },
  { locks: [] },
  { groups: [{ name: '', ids: [group] }] },
  { groups: [{ name: '', ids: [-1] }] },
  { groups: [] },
]

const kinds = [
  { kind: indoorUnits, who: 'marta', projectId: '1001' },
  { kind: fanCoils, who: 'frida', projectId: '1008' },
]
test.each(kinds)(
  'of $kind.deviceType, the units shown as chosen are the units commanded',
  async ({ kind, who, projectId }) => {
    await enter(who, projectId)
    const devices = listOf<IndoorUnit>(kind)
    const { matches } = devices
    const { selectable = isSwitchable } = kind
    const { data: groups } = await kind.tree({ projectId, deviceType: kind.deviceType })
    const wanted = filters(groups!.find(({ id }) => Number(id) > 0)!.id)
    for (let round = 0; round < 40; round++) {
      const list = useDeviceList(devices, emptyFilter)
      const chosen = useSelection(list, { ...devices, selectable })
      // Collects what was started without waiting for it, so that the steps overlap; the round
      // waits for everything before it compares.
      const under: Promise<unknown>[] = [list.restart()]
      /** what the taps have ticked, whatever has happened to the list since */
      const ticked = new Set<string>()
      // The units tapped since all were last turned on or off. Their taps are newer than that and
      // must win over it.
      let tapped = new Set<string>()
      for (let step = 0; step < 12; step++) {
        const what = dice(5)
        if (what < 2) under.push(list.narrow(wanted[dice(wanted.length)]!))
        else if (what === 2) {
          const here = (await matches(list.filter)).filter(selectable).map(({ nid }) => nid)
          // Looked at only after the wait above, during which the list may have changed.
          if (chosen.filling || list.stale) continue
          if (chosen.all) here.forEach((nid) => ticked.delete(nid))
          // `since` holds on to this very set, so later taps reach it, but the next turn of all
          // starts another. If B is tapped while A, B and C are being ticked, A and C are added at
          // the end and B stays as the tap left it. When all are turned off, `since` already holds
          // every unit here, so nothing is added.
          const since = (tapped = new Set(chosen.all ? here : []))
          under.push(chosen.turnAll().then(() => here.forEach((nid) => since.has(nid) || ticked.add(nid))))
        } else if (list.rows.length && !list.stale) {
          const unit = list.rows[dice(list.rows.length)]!
          // A refused tap changes nothing, so it must not be recorded either.
          if (!chosen.flip(unit)) continue
          tapped.add(unit.nid)
          // `delete` tells whether the unit was ticked; if it was not, the tap ticks it.
          if (!ticked.delete(unit.nid)) ticked.add(unit.nid)
        }
        // Waits in about half of the steps, for one started call at random, so that taps meet both
        // settled and unsettled lists.
        if (dice(2)) await under[dice(under.length)]
      }
      await Promise.all(under)

      // the list shows what the filter says, however late its answers came
      const meant = await matches(list.filter)
      // The list may have loaded only its first pages, so its rows are compared with the beginning
      // of the full answer.
      expect(list.rows.map(({ nid }) => nid)).toEqual(meant.slice(0, list.rows.length).map(({ nid }) => nid))
      expect(list.total).toBe(meant.length)

      const shown = chosen.list.map(({ nid }) => nid).sort()
      expect(shown).toEqual([...ticked].sort())
      const here = new Set(meant.map(({ nid }) => nid))
      // Ticked units outside the filter can be counted for certain only when the last page is
      // there.
      if (list.state === 'noMore') expect(chosen.hidden).toBe(shown.filter((nid) => !here.has(nid)).length)
      if (!shown.length) continue

      const ask = {
        controls: [{ name: 'tempSetting', value: '24' }],
        deviceType: kind.deviceType,
        projectId,
        repeatCheck: false,
      }
      const { data: taskId } = await kind.control.many({ ...ask, nidList: shown, isAll: 0 })
      const { data: task } = await api.getActionTaskDetail({ taskId: taskId! })
      const commanded = task!.actionGroupRecordList.flatMap(({ records }) => records.map(({ deviceNid }) => deviceNid))
      // Read from the task that the cloud recorded, not from the request, so this shows which
      // units were really reached.
      expect(commanded.sort()).toEqual(shown)
    }
  },
)
