import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { endpoints, type EndpointName } from '../src/api/endpoints'
import { asked, person } from './asked'
import { settle } from './building/commands'
import { buildingOf } from './building/units'
import { setClock } from './core/clock'
import { people, type Person } from './people'
import { followPlaces, sites } from './projects'
import {
  all,
  begin,
  findQuestions,
  inPart,
  inRest,
  NOW,
  OWNER,
  places,
  PROVED,
  put,
  questions,
  reads,
  silent,
} from './questions'
import { welcome } from './visitors'

/**
 * Every endpoint is asked by people who may not do everything, about what belongs to a company. Afterwards somebody
 * whom it concerns looks whether anything has changed. The questions are found by asking who may do everything, so a
 * new endpoint takes part by itself.
 */
const errors = vi.spyOn(console, 'error').mockReturnValue()
beforeAll(findQuestions)
afterAll(() => expect(errors.mock.calls).toEqual([]))

/** Somebody who holds a role in each of these projects, for all of their devices or some. */
function colleague(name: string, roleId: string, reaches?: (nid: string) => boolean): Person {
  const held = places.map(({ site: { id: siteId } }) => {
    const units = reaches && new Set([...buildingOf(sites.get(siteId)!).units.keys()].filter(reaches))
    return { id: `${name}-${siteId}`, siteId, roleId, on: true, outdoor: false, units }
  })
  const membership = { tenantId: 't1', admin: false, kinds: [], rights: [], places: held }
  const made = { ...person('jonas'), id: name, name, phone: '', email: '', memberships: [membership] }
  Object.assign(made, { agreed: new Set(), lastProjects: new Map() })
  people.set(name, made)
  followPlaces(membership)
  return made
}

/** What somebody can read, a moment later. */
async function look(who: string | Person) {
  setClock(NOW + 20_000, 0)
  settle()
  const seen: Record<string, string> = {}
  for (const one of questions) if (reads(one.name)) seen[one.name] = JSON.stringify(await put(one, who))
  return seen
}
/** Asks everything as somebody; tells what they heard, what it changed for somebody else, and what they could do. */
async function walk(
  cast: () => { who: string | Person; witness: string | Person },
  foreign?: RegExp,
  without = new Set<EndpointName>(),
) {
  await begin()
  const before = await look(cast().witness)
  await begin()
  const { who, witness } = cast()
  const [heard, done]: [string[], string[]] = [[], []]
  for (const one of questions.filter(({ name }) => !without.has(name)))
    for (const nid of [one.place.nid, one.place.nid.replace(/\d+$/, '5')]) {
      const { success, data } = await put(one, who, nid)
      if (!success) continue
      if (endpoints[one.name].changes) done.push(one.name)
      const found = foreign && JSON.stringify(data ?? '').match(foreign)
      if (found) heard.push(`${one.name}: ${found[0]}`)
    }
  const after = await look(witness)
  const changed = Object.keys(before).filter((name) => before[name] !== after[name])
  return { heard, changed, done: [...new Set(done)] }
}

test('the questions make sense: who may do everything does it', async () => {
  expect([...silent], 'tell in USUAL or SPECIAL what they want to hear').toEqual([])
  const { changed, done } = await walk(() => ({ who: OWNER, witness: 'marta' }))
  expect(done.length).toBeGreaterThan(90)
  expect(changed.length).toBeGreaterThan(50)
})

test.each(all.filter((name) => PROVED.test(name)))('%s lets nobody in without a proof', async (name) => {
  const { phone, email } = person('marta')
  const ask = { phone, email, personalEmail: email, password: 'Velacor#2027', verificationCode: '000000' }
  expect((await asked(name, ask, 'jonas')).success).toBe(false)
})

const OURS = /\bn?P?10(0\d|10)\b|Harbour|Kontorhaus|Seeblick|marta@|jonas@/
test.each([
  ['a visitor', () => welcome('main')],
  ['who manages another company', () => person('pavel')],
])('%s hears and changes nothing of a company', async (_who, who) => {
  const { heard, changed, done } = await walk(() => ({ who: who(), witness: OWNER }), OURS)
  expect({ heard, changed }, `could do: ${done.join(' ')}`).toEqual({ heard: [], changed: [] })
})

/** There is one electricity bill, and one plan to save some of it, for whoever reaches a device of the building. */
const BILL = new Set(['getRealtimePower', 'postIsSmartSchExist'])
/** What these change is there for everybody who works here: new people, roles and reports, names, the proof of a company. */
const SHARED = new Set<EndpointName>([
  ...(['postManageStaffAdd', 'postRoleCreate', 'postReportSubmit', 'updateUserMessage', 'verifyTenant'] as const),
])
test.each([
  ['works with', 't1-3'],
  ['manages', 't1-1'],
])('who %s some devices hears and changes nothing of the others', async (_does, role) => {
  const cast = () => ({ who: colleague('part', role, inPart), witness: colleague('rest', 't1-1', inRest) })
  const { heard, changed, done } = await walk(cast, /\bn1\d{3}-[a-z]*\d*[1-46-9]\b/, SHARED)
  const others = changed.filter((name) => !BILL.has(name))
  expect({ heard, changed: others }, `could do: ${done.join(' ')}`).toEqual({ heard: [], changed: [] })
})

/** What tells how units are set, what is planned for them and which repairs were ordered: daily work changes that. */
const WORK = new Set([
  ...['getDeviceByNid', 'getHeatpumpDeviceByNid', 'getListDeviceAction', 'getQueryUnitList', 'getProjectList'],
  ...['postContractRealtimeContractStatistic', 'getRealtimePower', 'getDeviceForTempSetting', 'getDeviceForTurnOff'],
  ...['postQuickControlList', 'postQuickControlGetById', 'getScheduleTaskList', 'getById', 'getHeatPumpScheduleById'],
  ...['calendarPeriod', 'calendarPeriodCollect', 'calendarPeriodFCU', 'getByIdFCU', 'getFaultList', 'getFaultUnread'],
  ...['getCurrentFaultPage', 'getCurrentFaultPageFCU', 'getHeatpumpDetailByFaultId', 'postOrderPage', 'allFault'],
  ...['getLiftRepairList', 'getLiftDetailForProperty', 'getLiftRealData', 'getContactInfo', 'postOrderCountByCate'],
  'heatPumpRepair_contactInfo',
  ...['getSystemFaultPage', 'getSystemFaultPageFCU', 'countBySysType'], // schedules that end soon
])
test('who has no rights changes only what daily work changes', async () => {
  const { changed, done } = await walk(() => ({ who: colleague('plain', 't1-3'), witness: OWNER }), undefined, SHARED)
  const others = changed.filter((name) => !WORK.has(name))
  expect(others, `could do: ${done.join(' ')}`).toEqual([])
})
