/*
 * Checks that the rights somebody holds decide what the endpoints answer, and that the rights an
 * answer lists agree with what then succeeds. The tests change the membership of `jonas` or the
 * menus of a role, then ask through `asked` as a named person. Small builders such as `told`,
 * `plan` and `shortcut` turn a unit into the record an endpoint expects. After adding a place to a
 * membership, the tests call `followPlaces` before they ask. The world is seeded again before each
 * test, as they write straight into shared people and roles.
 */
import { beforeEach, expect, test } from 'vitest'
import type { QuickControl } from '../src/api/calls/shortcuts'
import type { EndpointName } from '../src/api/endpoints'
import type { KindId } from '../src/config/kinds'
import { allRights, rights, type Right } from '../src/config/rights'
import { asked, person } from './asked'
import { buildingOf } from './building/units'
import type { Unit } from './model/machines'
import { setClock } from './core/clock'
import { tenants } from './people'
import { followPlaces, sites } from './projects'
import { menusOf, rolesOf } from './roles'
import { seed } from './seed'

beforeEach(() => {
  // The day is the `startDate` in `plan`, and 09:00 comes before its `runTime` of 18:00.
  setClock(Date.parse('2026-12-14T09:00+01:00'), 0)
  seed()
})

const command = (...names: string[]) => names.map((name) => ({ name, value: '1' }))
/**
 * The key is a label that appears in the comparison when a test fails; the pair holds the endpoint
 * and what it is asked.
 */
type Asks = Record<string, [name: EndpointName, record: object]>

/** What the app offers in each kind of building to somebody without a single right, and what it hides. */
const cases: [kind: KindId, offered: (unit: Unit) => Asks, hidden: (unit: Unit) => Asks][] = [
  [
    'zef',
    (unit) => ({
      switch: ['deviceControl', told(unit, 'onOff')],
      plan: ['scheduleAdd', plan(unit, 'onOff')],
      shortcut: ['postQuickControlAdd', shortcut(unit, 'onOff')],
      'units to plan for': ['getTreeWithDevice2', { projectId: unit.siteId }],
    }),
    (unit) => ({
      lock: ['deviceControl', told(unit, 'lockMode')],
      'plan a lock': ['scheduleAdd', plan(unit, 'lockMode')],
      'shortcut that locks': ['postQuickControlAdd', shortcut(unit, 'lockMode')],
      rename: ['deviceNameUpdate', renamed(unit)],
      'add a group': ['app_addGroup', { projectId: unit.siteId, name: 'Attic' }],
    }),
  ],
  [
    'fengjipanguan',
    (unit) => ({
      lock: ['deviceControlFCU', told(unit, 'lockMode')],
      plan: ['scheduleAddFCU', plan(unit, 'onOff')],
    }),
    (unit) => ({
      rename: ['deviceNameUpdateFCU', renamed(unit)],
      move: [
        'associatedExistedGroupFCU',
        { projectId: unit.siteId, groupId: unit.groupId, devices: [{ nid: unit.nid }] },
      ],
      'lock the power': ['deviceControlFCU', told(unit, 'lockOn')],
      'add a group': ['app_addGroupFCU', { projectId: unit.siteId, name: 'Attic' }],
    }),
  ],
  [
    'heatPump',
    (unit) => ({
      rename: ['heatpumpNameUpdate', renamed(unit)],
      'add a partition': ['addHeatpumpArea', { projectId: unit.siteId, partitionName: 'Attic', parentId: 0 }],
    }),
    () => ({}),
  ],
]
/**
 * This and the builders below are constants declared after `cases`. That works because `cases`
 * holds functions, which run only inside a test, when the constants exist.
 */
const told = ({ nid, siteId }: Unit, name: string) => ({ nid, projectId: siteId, controls: command(name) })
const renamed = ({ nid, siteId }: Unit) => ({ projectId: siteId, deviceNameList: [{ nid, deviceName: 'Attic' }] })
const plan = ({ nid, siteId }: Unit, name: string) => ({
  ...{ projectId: siteId, name: 'Evening', startDate: '2026-12-14', endDate: '2026-12-31', repeatMode: 1 },
  scheduleRule: '0 0 0 ? * 1,2,3,4,5',
  taskInstructList: [{ deviceNids: [nid], runTime: '18:00', propertyList: command(name) }],
})
/**
 * The name contains the control, so two shortcuts for one device can be told apart in a list:
 * `Evening lockMode` and `Evening onOff`.
 */
const shortcut = ({ nid, siteId }: Unit, name: string) => ({
  ...{ projectId: siteId, name: `Evening ${name}`, icon: 'icon-制热', onOff: 'ON', summary: 'ON', deviceNids: [nid] },
  propertyList: command(name),
})

test.each(cases)('%s: without rights everything goes that is offered, and nothing else', async (kind, may, not) => {
  const site = [...sites.values()].find((one) => one.kind === kind && one.tenantId === 't1')!
  // Narrows the membership to the kind under test with an empty list of rights, and removes its
  // places so that no role held in one adds anything.
  Object.assign(person('jonas').memberships[0]!, { kinds: [kind], rights: [], places: undefined })
  // The unit must have a group, because the question labelled `move` sends its `groupId`.
  const unit = [...buildingOf(site).units.values()].find(({ offline, groupId }) => !offline && groupId)!
  const answers = async (asks: Asks) =>
    Object.fromEntries(
      await Promise.all(
        Object.entries(asks).map(async ([what, [name, record]]) => {
          const { success, errorCode, errorMsg } = await asked(name, record, 'jonas')
          // Gives true or the code with its message, so a failed comparison shows which label was
          // refused and why.
          return [what, success || `${errorCode} ${errorMsg}`]
        }),
      ),
    )
  const offered = await answers(may(unit))
  expect(offered).toEqual(Object.fromEntries(Object.keys(offered).map((what) => [what, true])))
  const hidden = await answers(not(unit))
  // Asks for the exact refusal, not just for failure: a question refused for a malformed record
  // would otherwise pass as forbidden. For `heatPump` nothing is hidden, so two empty objects are
  // compared.
  expect(hidden).toEqual(Object.fromEntries(Object.keys(hidden).map((what) => [what, '403 You may not do this'])))
})

test('locking a fan speed or the power takes a right beside that to set locks', async () => {
  const unit = buildingOf(sites.get('1001')!).units.get('n1001-1')!
  // Each call replaces the rights instead of adding to them, so the four expectations do not build
  // on each other. `Promise.all` keeps the order, which lets `answers[i]` belong to `names[i]`.
  const allowed = async (...rights: Right[]) => {
    Object.assign(person('jonas').memberships[0]!, { rights, places: undefined })
    const names = ['lockMode', 'lockFanSpeed', 'lockOn']
    const answers = await Promise.all(names.map((name) => asked('deviceControl', told(unit, name), 'jonas')))
    return names.filter((_, i) => answers[i]!.success)
  }
  expect(await allowed('setLocks')).toEqual(['lockMode'])
  expect(await allowed('setLocks', 'lockFan')).toEqual(['lockMode', 'lockFanSpeed'])
  expect(await allowed('setLocks', 'lockPower')).toEqual(['lockMode', 'lockOn'])
  // The two additional rights are worth nothing alone: without `setLocks` even the fan speed and
  // the power stay closed.
  expect(await allowed('lockFan', 'lockPower')).toEqual([])
})

test('a schedule or shortcut that sets locks is not switched on by who may not set them', async () => {
  const unit = buildingOf(sites.get('1001')!).units.get('n1001-1')!
  // `marta` creates both, so that they exist and the refusals below concern switching on and
  // running, not creating.
  const { data: made } = await asked('scheduleAdd', plan(unit, 'lockMode'), 'marta')
  const { data: saved } = await asked('postQuickControlAdd', shortcut(unit, 'lockMode'), 'marta')
  const answers = [
    await asked('enableSchedule', { scheduleId: made.id, enable: 0 }, 'jonas'),
    await asked('postQuickControlAction', { quickControlId: saved.id }, 'jonas'),
  ]
  expect(answers.map(({ errorCode }) => errorCode)).toEqual([403, 403])
})

test('shortcuts are offered to who may run them, and to be changed to who reaches all their devices', async () => {
  const unit = buildingOf(sites.get('1001')!).units.get('n1001-41')!
  await asked('postQuickControlAdd', shortcut(unit, 'lockMode'), 'marta')
  await asked('postQuickControlAdd', shortcut(unit, 'onOff'), 'marta')
  const seen = async (who: string) =>
    (await asked('postQuickControlList', { projectId: '1001' }, who)).data.map(
      ({ name, editable }: QuickControl) => `${name} ${editable}`,
    )
  expect(await seen('marta')).toContain('Evening lockMode true')
  // The whole list is compared, which also proves that the shortcut with `lockMode` is missing for
  // `ayla`. For `marta` it is enough that it appears.
  expect(await seen('ayla')).toEqual(['设备全开 false', '设备全关 false', 'Evening onOff true'])
})

test('who may change groups does so where they may for the whole project, and is told where they may not', async () => {
  const [, operator, colleague] = rolesOf(tenants.get('t1')!)
  // Pairs what the app is told with what really happens: whether `rightsForAll` contains the code,
  // and whether adding a group succeeds. The two should agree.
  const seen = async (who: string) => {
    const { data } = await asked('queryProjectById', { projectId: '1001' }, who)
    const { success } = await asked('app_addGroup', { projectId: '1001', name: `Attic of ${who}` }, who)
    return [data.rightsForAll.includes(rights.changeGroups.codes[0]), success]
  }
  // as operator jonas reaches some devices only, the others as a colleague
  const membership = person('jonas').memberships[0]!
  const place = { id: 'floor', siteId: '1001', roleId: operator!.id, on: true, outdoor: false }
  membership.places!.push({ ...place, units: new Set(['n1001-1']) })
  followPlaces(membership)
  // The operator role covers just `n1001-1`, which is not the whole project, so `jonas` is neither
  // told of the right nor able to use it.
  expect(await seen('jonas')).toEqual([false, false])

  // The list replaces the menus of the role, so its present ones are sent along; in a later test
  // an empty list takes everything away.
  const menuIds = [...colleague!.menus, ...menusOf('changeGroups')]
  await asked('postMenuPermissionUpdate', { ownId: colleague!.id, menuIds }, 'marta')
  expect(await seen('jonas')).toEqual([true, true])
  expect(await seen('ayla')).toEqual([false, false])
})

test('a right that comes with a role in one project is none in another', async () => {
  const membership = person('jonas').memberships[0]!
  // Role `t1-1` is given in project `1002` without a limit to units. Project `1001` must not gain
  // from it, so the first pair below stays false.
  const place = { id: 'manager', siteId: '1002', roleId: 't1-1', on: true, outdoor: false }
  membership.places!.push(place)
  followPlaces(membership)
  const seen = async (projectId: string) => {
    const { data } = await asked('queryProjectById', { projectId }, 'jonas')
    const { success } = await asked('postMembersPage', { projectId, roleId: 't1-3' }, 'jonas')
    return [data.rights.includes(rights.managePeople.codes[0]), success]
  }
  expect([await seen('1001'), await seen('1002')]).toEqual([
    [false, false],
    [true, true],
  ])
})

test('where roles reach different devices, each device tells what may be done with it', async () => {
  const [, operator, colleague] = rolesOf(tenants.get('t1')!)
  // Empties the colleague role, so whatever `jonas` may still do comes from the operator role on
  // `n1001-1`. That is why `n1001-2` gives false twice.
  await asked('postMenuPermissionUpdate', { ownId: colleague!.id, menuIds: [] }, 'marta')
  const membership = person('jonas').memberships[0]!
  const place = { id: 'floor', siteId: '1001', roleId: operator!.id, on: true, outdoor: false }
  membership.places!.push({ ...place, units: new Set(['n1001-1']) })
  followPlaces(membership)
  const seen = async (nid: string) => {
    const { data } = await asked('getDeviceByNid', { nid }, 'jonas')
    const { success } = await asked(
      'deviceNameUpdate',
      renamed(buildingOf(sites.get('1001')!).units.get(nid)!),
      'jonas',
    )
    return [data.rights.includes(rights.nameUnits.codes[0]), success]
  }
  expect([await seen('n1001-1'), await seen('n1001-2')]).toEqual([
    [true, true],
    [false, false],
  ])
})

test('who founds a company may do everything in it', async () => {
  const place = { projectScene: '1010200000', countryCode: 'DE', areaId: 'DE-1' }
  const company = { name: 'Pier 9', tenantName: 'Pier Ltd', parentTenantId: 't1', ...place }
  const { data: made } = await asked('createTenantAndProject', company, 'nora')
  const { data } = await asked('queryProjectById', { projectId: made.id }, 'nora')
  // A right can stand for several codes, hence `flatMap`. The comparison covers the order as well:
  // the codes must come in the order of `allRights`.
  expect(data.rightsForAll).toEqual(allRights.flatMap((right) => rights[right].codes))
})
