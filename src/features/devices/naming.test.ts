/*
 * Renames three units through useNamingMany while one of them has got another name meanwhile, and
 * answers the dialog that this raises. The array building plays the cloud: reading clones it, and
 * the mocked call writes the numbered names into it.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { api, CallError } from '@/api/client'
import { openDialogs } from '@/shell/dialogs'
import { useNamingMany } from './naming'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it.each([
  ['keeps the name that somebody else has given', 'cancel', false, 'Bar-1 Kitchen Bar-2'],
  ['takes its place', 'confirm', false, 'Bar-1 Bar-2 Bar-3'],
  ['asks once, though the answer gets lost', 'confirm', true, 'Bar-1 Bar-2 Bar-3'],
] as const)('whoever names several units %s', async (_, answer, loses, names) => {
  const building = ['Hall', 'Shop', 'Yard'].map((name, i) => ({ nid: String(i), name }))
  const shown = structuredClone(building)
  // The caller still holds "Shop" for this unit, and this difference is what makes the dialog
  // open.
  building[1]!.name = 'Kitchen'
  let lost = loses
  vi.spyOn(api, 'app_deivceReName').mockImplementation(async ({ nidList, deviceName }) => {
    // Numbers follow the place in nidList: with "Kitchen" left out, Hall and Yard become Bar-1 and
    // Bar-2.
    nidList.forEach((nid, i) => (building[Number(nid)]!.name = `${deviceName}-${i + 1}`))
    // The names are already written when the error comes, so a new reading finds them beginning
    // with "Bar-" and nobody is asked again.
    if (lost) {
      lost = false
      throw new CallError('no answer')
    }
    return { success: true }
  })
  const nameAll = useNamingMany(async () => structuredClone(building))

  const named = nameAll(shown, 'Bar')
  await vi.advanceTimersByTimeAsync(0)
  expect(openDialogs).toHaveLength(1)
  openDialogs[0]!.answer(answer)
  await vi.advanceTimersByTimeAsync(10_000)
  expect(openDialogs).toEqual([])
  expect(await named).toBe(true)
  expect(building.map(({ name }) => name).join(' ')).toBe(names)
})
