/*
 * Plays random filtering, ticking and tapping against a local cloud whose answers arrive late,
 * then checks that the units shown as chosen are the ones commanded. The list and the selection
 * share one filter, and their requests overlap on purpose. After each round everything pending is
 * awaited, the list is compared with what the filter should find, and a command is sent to the
 * chosen units and read back from its task.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { api } from '@/api/client'
import { build } from '@/config/build'
import { useDeviceList } from '@/features/devices/deviceList'
import { useSelection } from '@/features/devices/selection'
import { sessionToken } from '@/store/keys'
import { session } from '@/store/session'
import { getPasswordByRSA } from '@/utils/password'
import { startCloud } from '../../../cloud/main'
import { PASSWORD } from '../../../cloud/seed'
import { devices, emptyFilter, matches, type Filter } from './devices'
import { isSelectable } from './unit'

let cloud: Awaited<ReturnType<typeof startCloud>>
/**
 * Kept before `fetch` is replaced; otherwise the replacement would call itself.
 */
const real = globalThis.fetch
let seed = 7
/**
 * Each draw replaces the seed, starting from a fixed one: 7 becomes 337897, so a first `dice(12)`
 * gives 1. Delays and steps draw from the same seed.
 */
const dice = (sides: number) => (seed = (seed * 48271) % 2147483647) % sides

beforeAll(async () => {
  cloud = await startCloud()
  // answers come late and in any order
  vi.stubGlobal('fetch', async (url: string, init: RequestInit) => {
    const { signal: _signal, ...rest } = init // the page's own kind of signal, unknown here
    // `location.origin` ends without a slash, so the last character of the cloud's address is cut
    // off to match.
    const answer = await real(url.replace(location.origin, cloud.url.slice(0, -1)), rest)
    await new Promise((resolve) => setTimeout(resolve, dice(12)))
    return answer
  })
  const form = { ...getPasswordByRSA(PASSWORD, build.RSA_PUBLIC_KEY), personalEmail: 'marta@velacor.example' }
  // The token is stored before the project is asked for, so that this request is made as a
  // logged-in user.
  sessionToken.set((await api.loginByAccount(form)).data!)
  session.setProject((await api.queryProjectById({ projectId: '1001' })).data!)
})
afterAll(() => cloud.close())

/**
 * Empty values lift a filter again, so the list can grow as well as shrink.
 */
const FILTERS: readonly Partial<Filter>[] = [
  { status: '1' },
  { status: '3' },
  { status: '2' },
  { status: '' },
  { name: 'office' },
  { name: '' },
  { name: '1.0' },
  { locks: ['isLockCoolingTempLower'] },
  { locks: [] },
  { groups: [100] },
  { groups: [-1] },
  { groups: [] },
]

test('whatever is filtered, ticked and tapped, the units shown as chosen are the units commanded', async () => {
  for (let round = 0; round < 40; round++) {
    const list = useDeviceList(devices, emptyFilter)
    const chosen = useSelection({ selectable: isSelectable, matches: () => matches(list.filter) })
    const under: Promise<unknown>[] = [list.restart()]
    for (let step = 0; step < 8; step++) {
      // 0 and 1 narrow the list, 2 selects everything, 3 and 4 tap one row, if there are rows and
      // they are not stale.
      const what = dice(5)
      if (what < 2) {
        // Cleared before the filter changes, so that no unit chosen under the old one stays
        // chosen.
        chosen.clear()
        under.push(list.narrow(FILTERS[dice(FILTERS.length)]!))
      } else if (what === 2) under.push(chosen.selectAll())
      else if (list.rows.length && !list.stale) chosen.toggle(list.rows[dice(list.rows.length)]!)
      // About every second step waits for one of the requests so far, perhaps one long done; the
      // others run on.
      if (dice(2)) await under[dice(under.length)]
    }
    await Promise.all(under)

    // the list shows what the filter says, however late its answers came
    const meant = await matches(list.filter)
    // The list may have loaded only its first rows, so these are compared with as many from the
    // start; the total must count them all.
    expect(list.rows.map(({ nid }) => nid)).toEqual(meant.slice(0, list.rows.length).map(({ nid }) => nid))
    expect(list.total).toBe(meant.length)

    const shown = chosen.list.map(({ nid }) => nid).sort()
    expect(chosen.list.every(isSelectable)).toBe(true)
    const here = new Set(meant.map(({ nid }) => nid))
    expect(
      shown.filter((nid) => !here.has(nid)),
      'nothing is chosen out of sight',
    ).toEqual([])
    if (!shown.length) continue

    const ask = {
      controls: [{ name: 'tempSetting', value: '24' }],
      deviceType: 'indoor',
      projectId: '1001',
      repeatCheck: false,
    }
    const { data: taskId } = await api.batchDeviceControl({ ...ask, nidList: shown, isAll: 0 })
    const { data: task } = await api.getActionTaskDetail({ taskId: taskId! })
    // Gathered over all groups of the task. Comparing sorted lists, not sets, also catches a unit
    // that was commanded twice.
    const commanded = task!.actionGroupRecordList.flatMap(({ records }) => records.map(({ deviceNid }) => deviceNid))
    expect(commanded.sort()).toEqual(shown)
  }
}, 60_000)
