/*
 * Asks the endpoints in turn with made-up questions, to see what they give away and how they fail.
 * A question is a proxy that answers whatever field an endpoint reads, by the field's name, so no
 * endpoint needs a form of its own. The first two tests compare what a stranger, and somebody with
 * one device, hear about project 1001. The last two send broken values as marta and look for
 * errors that were not put in words.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { endpoints, type EndpointName } from '../src/api/endpoints'
import { asked, person } from './asked'
import { settle } from './building/commands'
import { buildingOf } from './building/units'
import { setClock } from './core/clock'
import { sites } from './projects'
import { seed } from './seed'

const NOON = Date.parse('2026-12-14T12:00+01:00')
beforeEach(() => {
  setClock(NOON, 0)
  seed()
})

/** These are about the caller alone. */
const OWN = /login|logoff|register|retrieve|changeTenant|CheckCode|CheckEmailCode|check\w+Code/i
/** These make something of the caller's own, each with a new id. */
const MAKES = /^(create|postRoleCreate|postManageStaffAdd|addGroupListTemplate)/
/**
 * Taken from `endpoints` itself, so a new endpoint is tested without being added here, unless its
 * name fits `OWN`.
 */
const names = (Object.keys(endpoints) as EndpointName[]).filter((name) => !OWN.test(name))

const ask = (name: EndpointName, record: unknown, who: string) => asked(name, record, who, { projectType: '129' })

/** A question that has every field that an endpoint looks for. */
const question = (valueOf: (field: string) => unknown) =>
  new Proxy({}, { get: (_, field) => (typeof field === 'string' ? valueOf(field) : undefined) })

/** A question whose fields all name one project, a unit in it, and the given id. */
const about = (site: string, id: string) =>
  question((field) => {
    // The order of the tests below matters: `nid` also ends in "id" and `deviceNids` in "ids", so
    // the patterns for units have to come before those for ids.
    const nid = `n${site}-1`
    if (field === 'projectId') return site
    if (field === 'projectCode' || field === 'code') return `P${site}`
    if (/^(devices|device(Name)?List|sysPartitionList)$/.test(field)) return [{ nid, deviceName: 'Taken', deviceSn: 1 }]
    if (/^(controls|propertyList)$/.test(field)) return [{ name: 'onOff', value: '0' }]
    if (/nid(s|list|array)$/i.test(field)) return [nid]
    if (/nid$/i.test(field)) return nid
    if (/ids$/i.test(field)) return [id]
    if (/id$|partitionCode$/i.test(field)) return id
    if (/start|^day$/i.test(field)) return '2026-12-01'
    if (/end/i.test(field)) return '2026-12-14'
    return field === 'deviceName' ? 'Taken' : undefined
  })

/**
 * Names that begin like this are taken as questions that change nothing.
 */
const HEARS = /^(get|query|list|page|count|calendarPeriod)/
const off = { projectId: '1001', controls: [{ name: 'onOff', value: '0' }] }
/** A command that the owner gave, and a fault: their ids, beside those of a group and a schedule or shortcut. */
async function idsIn(nidList: readonly string[]): Promise<string[]> {
  const task = await ask('batchDeviceControl', { ...off, nidList, isAll: 0 }, 'marta')
  // Time has to pass before `settle`, so that the command is carried out and not still waiting.
  setClock(NOON + 5000, 0)
  settle()
  const fault = buildingOf(sites.get('1001')!).units.get('n1001-12')!.wear.now()!
  // The second is 1001 × 1,000,000 + 1, the id of the project's first shortcut.
  return ['10010100', '1001000001', String(task.data), fault.id]
}

test('for a stranger the projects of others do not exist, whatever they ask', async () => {
  const [owner, stranger] = ['marta', 'pavel']
  // Names and settings of all units, as a text: a rename to 'Taken' or a power command that got
  // through would show.
  const look = () =>
    JSON.stringify([...buildingOf(sites.get('1001')!).units.values()].map((one) => [one.name, one.settings]))
  const ids = await idsIn(['n1001-1'])
  const before = look()
  const heard = new Set<EndpointName>()
  for (const id of ids) {
    // Turns the real project into one that does not exist. Both answers go through it as well, so
    // an id that is merely repeated makes no difference.
    const unreal = (text: string) => text.replaceAll('1001', '8888')
    for (const name of names)
      for (const list of [false, true]) {
        // Some endpoints take a bare list of ids and others a record, so both are tried.
        const [real, none] = list ? [[id], [unreal(id)]] : [about('1001', id), about('8888', unreal(id))]
        const [found, nothing] = [await ask(name, real, stranger), await ask(name, none, stranger)]
        // The whole answers have to be equal, since another error code alone would tell the
        // stranger that the project exists.
        if (!MAKES.test(name)) expect(unreal(JSON.stringify(found)), name).toBe(unreal(JSON.stringify(nothing)))
        if (HEARS.test(name) && (await ask(name, real, owner)).success) heard.add(name)
      }
  }
  // Carries out what a stranger's command may have left waiting, before the units are compared.
  settle()
  expect(look()).toBe(before)
  // Without this the test would also pass if the questions were so wrong that everybody was
  // refused.
  expect(heard.size).toBeGreaterThan(100) // the questions make sense to the owner
})

test('who reaches one device of a project hears of no other', async () => {
  // The command went to three units, two of which bruno will not reach, so its log has something
  // to hide.
  const ids = await idsIn(['n1001-1', 'n1001-2', 'n1001-3'])
  const reach = { roleIdList: ['t1-2'], deviceNidList: ['n1001-1'], containOutdoor: 0 }
  const form = { ...reach, projectId: '1001', userId: person('bruno').id }
  expect((await ask('postAuthoritySaveRoleUserAndUserDevice', form, 'marta')).success).toBe(true)
  const told = new Set<EndpointName>()
  for (const id of ids)
    for (const name of names.filter((one) => HEARS.test(one))) {
      // An answer without data becomes a text too, since `JSON.stringify(undefined)` gives no text
      // to search.
      const found = JSON.stringify((await ask(name, about('1001', id), 'bruno')).data ?? '')
      // Takes the whole number, so that n1001-12 is not mistaken for n1001-1. Without a match,
      // null makes an empty set.
      const nids = new Set(found.match(/n1001-\w+/g))
      // `delete` tells whether the permitted unit was there, and what remains must be nothing.
      if (nids.delete('n1001-1')) told.add(name)
      expect([...nids], name).toEqual([])
    }
  expect([...told]).toEqual(expect.arrayContaining(['getTreeWithDevice', 'getActionTaskDetail']))
})

test('broken questions are refused in words', async () => {
  const errors = vi.spyOn(console, 'error').mockReturnValue()
  const bad: unknown[] = []
  const junk = [null, {}, [], -1, 'x'.repeat(10_000), ['__proto__'], [{}]]
  for (const name of names)
    for (const one of junk) {
      // The project and the unit are real, so the broken values get past the search for the
      // project and into the endpoint.
      const fields = question((field) => ({ projectId: '1001', projectCode: 'P1001', nid: 'n1001-1' })[field] ?? one)
      for (const record of [fields, one]) {
        const found = await ask(name, record, 'marta')
        if (found.success) continue
        // 500 marks an error that nobody turned into a refusal. These are gathered, so that one
        // run shows them all.
        if (found.errorCode === 500)
          bad.push([name, JSON.stringify(one).slice(0, 30), String(errors.mock.lastCall?.[1]?.stack).slice(0, 200)])
        // Also fails if there is no message, and if the text of 10,000 letters is repeated in it.
        expect(found.errorMsg?.length, name).toBeLessThan(300)
      }
    }
  expect(bad).toEqual([])
})

test('one broken field among good ones is refused in words too', async () => {
  const errors = vi.spyOn(console, 'error').mockReturnValue()
  const good = about('1001', '10010100')
  for (const name of names) {
    // Endpoints that may change something start from new data, so one does not spoil the next.
    if (!HEARS.test(name)) seed()
    // Gathers the fields that the endpoint reads from a good question. `add` returns the set,
    // which is truthy, so the good value follows it.
    const read = new Set<string>()
    const ofGood = (field: string): unknown => Reflect.get(good, field)
    await ask(
      name,
      question((field) => read.add(field) && ofGood(field)),
      'marta',
    )
    // Breaks one field at a time and leaves the others good, so that a check on another field does
    // not hide the error.
    for (const field of read)
      for (const one of [{}, -5, true, null])
        await ask(
          name,
          question((other) => (other === field ? one : ofGood(other))),
          'marta',
        )
  }
  expect(errors.mock.calls.map(([name, error]) => `${name} ${error}`)).toEqual([])
})
