/*
 * Checks the switch of projects, the search history and the names of held equipment against a fake
 * cloud. The fake takes its answers from `calls` and logs there what it was asked, so that a test
 * can check the order of calls as well as the outcome.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import type { ProjectRow } from '@/api/calls/home'
import { rights } from '@/config/rights'
import { session } from '@/store/session'
import { heldTexts, searches } from './projectList'
import { useProjectSwitch } from './projects'

const calls = vi.hoisted(() => ({
  meter: { isV4Project: false, existAmmeter: true },
  refused: false,
  asked: [] as string[],
}))
vi.mock('@/api/client', async (original) => ({
  ...(await original<object>()),
  api: {
    saveLastProject: async () => {
      // Throws before the log is written, so a refused save leaves no entry.
      if (calls.refused) throw new Error('refused')
      calls.asked.push('save')
      return {}
    },
    postIsV4ProjectWithAmmeter: async () => {
      calls.asked.push('meter')
      return { data: calls.meter }
    },
  },
}))

const zef = { filter: '129', mode: '129' }
const project = (projectScene?: string): ProjectRow => ({
  id: 'b',
  code: 'b',
  name: 'b',
  projectType: '129',
  projectScene,
})

// Each test starts with the energy home chosen, so that a change to "ywmodel" shows that the
// switch gave it up.
beforeEach(() => {
  calls.asked.length = 0
  calls.refused = false
  session.setPermissions(rights.openEnergyHome.codes)
  session.setKind('zef')
  session.setModel('nhmodel')
})

// The use of the project is judged first: "HOTEL" and an unknown use fail there, so the meter is
// not asked for.
it.each([
  ['an office with a meter', 'SYBG', { isV4Project: true, existAmmeter: true }, 'nhmodel', ['save', 'meter']],
  ['an office without one', 'SYBG', { isV4Project: true, existAmmeter: false }, 'ywmodel', ['save', 'meter']],
  ['a use that it cannot judge', 'HOTEL', { isV4Project: false, existAmmeter: true }, 'ywmodel', ['save']],
  ['no known use', undefined, { isV4Project: false, existAmmeter: true }, 'ywmodel', ['save']],
])('keeps the energy home only where it fits: %s', async (_, scene, meter, model, asked) => {
  calls.meter = meter
  await useProjectSwitch(zef)(project(scene))
  expect([session.model.value, session.project.value?.id, calls.asked]).toEqual([model, 'b', asked])
})

// The save comes before anything is set on the phone, so project "a" and the model both outlast
// the refusal.
it('changes nothing when the cloud refuses', async () => {
  session.setProject({ ...project(), id: 'a' })
  calls.refused = true
  await expect(useProjectSwitch(zef)(project())).rejects.toThrow()
  expect([session.project.value?.id, session.model.value]).toEqual(['a', 'nhmodel'])
})

// Eleven entries push out p0; p5 then moves to the front instead of standing twice, and the empty
// text is ignored.
it('remembers the last ten searches, each once', () => {
  for (let n = 0; n < 11; n++) searches.add(`p${n}`)
  searches.add('p5')
  searches.add('')
  expect(searches.get()).toEqual(['p5', 'p10', 'p9', 'p8', 'p7', 'p6', 'p4', 'p3', 'p2', 'p1'])
})

// "129" and "fjjngz" share one name, and a type without a name is dropped.
it('names what an integrated project holds once', () => {
  expect(heldTexts(['129', 'fjjngz', 'unknown', '203'])).toEqual(['page.zir.fault.system1', 'page.zir.heatpump'])
})
