/*
 * Fills the maps of companies, projects and people with a fixed cast, worded in English or
 * Chinese. `seed` clears what was there and then works in order: companies, projects, accounts,
 * because accounts point at projects and both point at companies. Projects are numbered from 1001
 * as they are created, so one put in the middle shifts all numbers after it. `plan` describes a
 * project and `site` registers it, while `add`, `last` and `colleague` make an account and give it
 * remembered projects and places. Each run also replaces `demonstration` and `tourists`, which
 * other modules read as live bindings.
 */
import { kinds, type KindId } from '../src/config/kinds'
import { allRights, type Right } from '../src/config/rights'
import { mainFamily, type Words, type Site } from './model/machines'
import { forgetBuildings } from './building/units'
import { forgetAll, people, seal, tenants, type Membership, type Person, type Place, type Role } from './people'
import { followPlaces, sites } from './projects'
import { menusOf, rolesOf } from './roles'

export const PASSWORD = 'Velacor#2026'
/** Who signs in as the guest gets a demonstration of their own. */
export const GUEST = 'guest'
/** The buildings of a demonstration, one of each kind. `welcome` copies them for each visitor. */
export let demonstration: readonly Site[] = []

const html = (title: string, text: string) => `<h2>${title}</h2><p>${text}</p>`
/**
 * The page texts are functions because the language comes with each request. Whatever begins with
 * "zh", such as "zh-CN" or "zh-TW", gets the Chinese text, and all other languages get the English
 * one. The ids under `versions` are what a person's `agreed` set holds.
 */
export const agreements = {
  versions: [
    { id: 'privacy-3', title: 'V3.0 2026-09-01' },
    { id: 'privacy-2', title: 'V2.0 2025-03-01' },
  ],
  user: (language: string) =>
    language.startsWith('zh')
      ? html('用户协议', '本协议说明您如何使用 Velacor 观察和控制建筑设备。控制指令会真实改变设备的运行状态。')
      : html(
          'User Agreement',
          'This agreement says how you use Velacor to watch and control the equipment of a building. Commands change the state of real machines.',
        ),
  privacy: (language: string, version: string) =>
    language.startsWith('zh')
      ? html('隐私协议', `版本 ${version}。我们只保存登录和操作设备所需的数据。`)
      : html(
          'Privacy Agreement',
          `Version ${version}. We keep only what is needed to sign you in and to operate the equipment.`,
        ),
  aftersale: (language: string) =>
    language.startsWith('zh')
      ? html('售后服务协议', '开启售后助手后，服务人员可查看该项目的设备状态和故障记录。您可随时关闭。')
      : html(
          'After-sale service',
          'With the helper on, service staff see the state and the faults of this project. You can end this at any time.',
        ),
  closing: (language: string) =>
    language.startsWith('zh')
      ? html('注销须知', '注销后账号无法恢复。')
      : html('Closing an account', 'A closed account cannot be opened again.'),
}

/**
 * `person` is the same object that stands in `people`, not a copy, so changes made after `add`,
 * such as a different current company, show here too.
 */
export interface Tourist {
  person: Person
  /** what it is there to show, printed at the start */
  shows: string
}
/**
 * `seed` assigns a new array instead of emptying this one. Read it through the import after
 * seeding: a reference taken earlier keeps the old list.
 */
export let tourists: Tourist[] = []

const sealed = seal(PASSWORD) // once: sealing is slow on purpose

/**
 * The same code stands for hotels in `SCENES` of `setup.ts`, and the two must agree.
 */
const HOTEL = '1010300000'

/** Where the projects of the domestic build stand. */
const HANGZHOU: Partial<Site> = {
  areaName: '杭州',
  completeAreaName: '中国, 杭州',
  gmtZoneId: 'GMT+08:00',
  zone: 8,
}

/**
 * Can be run again at will: it starts by clearing, and its numbers for projects and people begin
 * anew, so the same market gives the same ids each time.
 */
export function seed(market: 'cn' | 'en' = 'en') {
  // A pair is [English, Chinese] and the market picks the index. A plain string is used as it
  // stands in both markets, as for the company `t5`.
  const say = (words: string | Words) => (typeof words === 'string' ? words : words[market === 'cn' ? 1 : 0])
  forgetAll()
  sites.clear()
  tourists = []
  for (const [id, name] of [
    ['t1', ['Harbour Estates', '北港置业有限公司']],
    ['t2', ['Northlight Property Management', '晨光物业管理有限公司']],
    ['t3', '海湾物业服务有限公司'],
    ['t4', ['Old Quay Trust', '老码头资产管理有限公司']],
    ['t5', 'Solvang Hospitality'],
  ] as const)
    tenants.set(id, { id, name: say(name) })
  tenants.get('t2')!.verification = 0 // still has to prove who it is

  // tests know projects by their numbers: a new one comes after all others
  let next = 1001
  // Later spreads win: first the defaults in Nordhafen, then Hangzhou for the domestic market,
  // then `more`. So a project that passes `HANGZHOU` in `more` stands there in both markets, and a
  // `holds` in `more` replaces the one made from `many`. With `many` at 0 the project holds
  // nothing, and `timetableOf` then gives it no first schedules.
  const plan = (
    tenantId: string,
    kind: KindId,
    projectType: string,
    name: string | Words,
    many: number,
    more: Partial<Site> = {},
  ): Site => ({
    id: '',
    code: '',
    name: say(name),
    projectType,
    projectScene: '1010200000',
    areaName: 'Nordhafen',
    areaId: '330100',
    completeAreaName: 'Germany, Nordhafen',
    gmtZoneId: 'GMT+01:00',
    origin: 2,
    tenantId,
    kind,
    centre: 'main',
    zone: 1,
    holds: many ? { [mainFamily[kind]]: many } : {},
    ...(market === 'cn' && HANGZHOU),
    ...more,
  })
  // Puts `id` and `code` after the plan, so they replace its blank ones. The first call makes 1001
  // with code P1001, and the map keeps this order of creation.
  const site = (...about: Parameters<typeof plan>): Site => {
    const id = String(next++)
    const made = { ...plan(...about), id, code: `P${id}` }
    sites.set(id, made)
    return made
  }
  const main = site('t1', 'zef', '129', ['Harbour Tower, Nordhafen', '北港海湾大厦'], 412)
  site('t1', 'zef', '129', ['Kontorhaus 7', '商务楼7号'], 96, { origin: 4, accounts: 2 })
  const big = site('t1', 'zef', '129', ['Messe Nord, halls 1 to 12', '北方会展中心1至12号馆'], 10_000)
  site('t1', 'zef', '129', ['Empty shell, Pier 4', '4号码头待装修楼'], 0, { accounts: 0 })
  // Two families of machines share this project, so `holds` is written out: `many` alone would
  // give it just the main family of its kind.
  site('t1', 'zir', 'zir', ['Spa and Conference Hotel Seeblick', '湖景温泉会议酒店'], 180, {
    projectScene: HOTEL,
    collectionTypeList: ['129', '203'],
    holds: { indoor: 180, commercialHeatPump: 12 },
  })
  const lifts = site('t1', 'lift', '100', ['Harbour Tower lifts', '海湾大厦电梯'], 26)
  site('t1', 'heatPump', '203', ['Seeblick heat pumps', '湖景酒店热泵'], 40)
  const coils = site('t1', 'fengjipanguan', 'fengjipanguan', ['Kontorhaus fan-coils', '商务楼风机盘管'], 120)
  const chillers = site('t1', 'water', '201', ['Messe Nord chillers', '会展中心冷水机房'], 14, {
    deviceEarliestCreateTime: '2023-05-09 10:20:00',
  })
  const air = site('t1', 'air-compressor', '299', ['Shipyard compressed air', '船厂空压站'], 9, {
    deviceEarliestCreateTime: '2024-02-20 08:45:00',
  })
  // `river` picks the same place in both name lists: number "001" with river 1 gives "Branch 001
  // Elbe" or "西湖分店001".
  const branch = (number: string, river: number): Words => [
    `Branch ${number} ${['Alster', 'Elbe', 'Weser', 'Oder'][river]}`,
    `${['钱塘', '西湖', '滨江', '余杭'][river]}分店${number}`,
  ]
  // Ten projects come before these, so branch i has the number 1010 + i, and the 200 of them take
  // 1011 to 1210. Changing how many there are moves the numbers of all projects below.
  for (let i = 1; i <= 200; i++) site('t2', 'zef', '129', branch(String(i).padStart(3, '0'), i % 4), 12)
  const pump = site('t2', 'heatPump', '135', ['Old Mill heat pumps', '老磨坊热泵'], 14)
  const hotel = site('t3', 'zir', 'zir', '海湾酒店综合项目', 120, {
    projectScene: HOTEL,
    ...HANGZHOU,
    collectionTypeList: ['129', '203'],
    holds: { indoor: 120, commercialHeatPump: 8 },
  })
  const coil = site('t3', 'fengjipanguan', 'fengjipanguan', '海湾写字楼风机盘管', 60, {
    ...HANGZHOU,
    areaId: '3301',
    completeAreaName: '浙江省, 杭州市',
  })
  const liftOnly = site('t4', 'lift', '100', ['Old Quay lifts', '老码头电梯'], 26)
  const european = site('t5', 'zef', '129', 'Solvang Fjord Hotel', 64, { centre: 'eu', projectScene: HOTEL })

  const old = { deviceEarliestCreateTime: '2024-03-11 09:30:00' }
  // Made with `plan` and not `site`: these are patterns without a number, they are not in `sites`,
  // and they use up none of the numbers.
  demonstration = [
    plan('', 'zef', '129', ['Demo office building', '体验项目：办公楼'], 160, { accounts: 1 }),
    plan('', 'zir', 'zir', ['Demo hotel', '体验项目：酒店'], 90, {
      projectScene: HOTEL,
      collectionTypeList: ['129', '203'],
      holds: { indoor: 90, commercialHeatPump: 10 },
    }),
    plan('', 'water', '201', ['Demo chillers', '体验项目：冷水机房'], 8, old),
    plan('', 'heatPump', '203', ['Demo heat pumps', '体验项目：热泵'], 24),
    plan('', 'air-compressor', '299', ['Demo compressors', '体验项目：空压站'], 6, old),
    plan('', 'lift', '100', ['Demo lifts', '体验项目：电梯'], 12),
    plan('', 'fengjipanguan', 'fengjipanguan', ['Demo fan-coils', '体验项目：风机盘管'], 60),
  ]

  // Counts the calls of `add`. The number goes into the id, so a person's id depends on the
  // position in this list: Marta is u1, Jonas u2.
  let number = 0
  const add = (
    name: string | Words,
    local: string,
    shows: string,
    kinds: readonly KindId[],
    tenantId = 't1',
    more: Partial<Person> & { rights?: readonly Right[] } = {},
  ) => {
    // `rights` belongs to the membership, so it is taken out before the rest is spread over the
    // person. Leaving it out means all rights.
    const { rights = allRights, ...rest } = more
    // Compares the array itself, not its contents: a copy of `allRights` with the same entries
    // would not make an admin.
    const membership: Membership = { tenantId, admin: rights === allRights, kinds, rights }
    // `rest` comes last and can replace each default, even the membership just made. The guest
    // loses it that way, and Clara gets a shorter `agreed`.
    const person: Person = {
      id: `u${++number}`,
      name: say(name),
      phone: `1380000${String(number).padStart(4, '0')}`,
      email: `${local}@velacor.example`,
      password: sealed,
      memberships: [membership],
      currentTenantId: tenantId,
      agreed: new Set(agreements.versions.map(({ id }) => id)),
      lastProjects: new Map(),
      versed: true,
      ...rest,
    }
    people.set(person.id, person)
    tourists.push({ person, shows })
    return person
  }
  // Writes keys made of the current company and a code, such as "t1 129", and one ending in "last"
  // for the first project given. It needs at least one project, and the person's current company
  // has to be right before the call.
  const last = (person: Person, ...projects: Site[]) => {
    // the app remembers a project under the first code of its kind
    for (const project of projects)
      for (const code of [project.projectType, kinds[project.kind].codes[0] ?? project.kind])
        person.lastProjects.set(`${person.currentTenantId} ${code}`, project.id)
    person.lastProjects.set(`${person.currentTenantId} last`, projects[0]!.id)
  }
  const all: KindId[] = ['zef', 'heatPump', 'water', 'air-compressor', 'zir', 'lift', 'fengjipanguan']

  const owner = add(
    ['Marta Brandt', '马明娟'],
    'marta',
    'owner of a tower with 412 units; a hall with 10,000; two companies',
    ['zef'],
  )
  // Added as a second membership while the current company stays `t1`, so `last` below still
  // writes its keys under `t1`.
  owner.memberships.push({ tenantId: 't2', admin: true, kinds: ['zef'], rights: allRights })
  last(owner, main)
  // Counts from 1: `role(3)` reads index 2. Roles pushed to the end later leave these numbers
  // valid.
  const role = (number: number) => rolesOf(tenants.get('t1')!)[number - 1]!
  /** Whoever does not run the company holds roles in its projects. */
  const colleague = (
    name: Words,
    local: string,
    shows: string,
    { id: roleId }: Role,
    projects: readonly Site[],
    more: Partial<Place> = {},
  ) => {
    // Empty rights are passed on purpose: without them `add` would fall back to all rights and
    // make the colleague an admin. The company is fixed to `t1`, so the projects must be its own.
    const person = add(name, local, shows, [], 't1', { rights: [] })
    const places = projects.map(({ id }): Place => ({
      id: `${local}-${id}`,
      siteId: id,
      roleId,
      on: true,
      outdoor: false,
      ...more,
    }))
    // The places have to be in the membership before `followPlaces` gets it.
    person.memberships[0]!.places = places
    followPlaces(person.memberships[0]!)
    last(person, projects[0]!)
  }
  // Taken from the map after all projects are in it. It yields 1001 to 1004 in that order, so the
  // tower, 1001, becomes the one remembered as last.
  const towers = [...sites.values()].filter(({ tenantId, kind }) => tenantId === 't1' && kind === 'zef')
  colleague(['Jonas Reuter', '罗俊'], 'jonas', 'sees the units, may not set locks', role(3), towers)
  last(add(['Ines Falk', '方怡'], 'ines', 'opens on the project with 10,000 units', ['zef']), big)
  add(['Theo Winter', '温涛'], 'theo', 'several kinds of equipment, no project yet: chooses the kind', all)
  const newcomer = add(['Nora Stein', '石娜'], 'nora', 'no kind of equipment at all', [], 't1', { rights: [] })
  newcomer.memberships[0]!.places = []
  last(add(['Liu Wen', '刘文'], 'liuwen', 'fan-coils only', ['fengjipanguan'], 't3'), coil)
  const lost = add(['Pavel Marek', '马可'], 'pavel', 'the last project was deleted, others are there', ['zef'], 't2')
  // No project has the id "gone", since ids here are numbers, so both keys lead to a project that
  // is not there.
  lost.lastProjects.set('t2 last', 'gone')
  lost.lastProjects.set('t2 129', 'gone')
  const none = add(['Rosa Quint', '秦蔷'], 'rosa', 'the last project was deleted and none is left', ['water'], 't2')
  none.lastProjects.set('t2 last', 'gone')
  none.lastProjects.set('t2 201', 'gone')
  last(add(['Emil Sorge', '宋明'], 'emil', 'the company of the last time is gone', ['zef']), main)
  // Has to come after `last`, which files the project under `t1`. No company `t9` is seeded.
  // `number` still belongs to Emil, because no `add` has run since.
  people.get(`u${number}`)!.currentTenantId = 't9'
  last(
    add(['Clara Voss', '冯可'], 'clara', 'has not accepted the newest agreement', ['zef'], 't1', {
      agreed: new Set(['privacy-2']),
    }),
    main,
  )
  // Its project type is 135, while the other heat pumps have 203. `last` therefore remembers it
  // under 135 as well as under the first code of the kind.
  last(add(['Otto Mill', '米涛'], 'otto', 'heat pumps of the older code 135', ['heatPump'], 't2'), pump)
  last(add(['Chen Yu', '陈宇'], 'chenyu', 'an integrated project', ['zir'], 't3'), hotel)
  last(add(['Lena Hoff', '何莉'], 'lena', 'lifts', ['lift']), lifts)
  last(add('Karl Quay', 'karl', 'lifts of another company', ['lift'], 't4'), liftOnly)
  tourists.pop() // only for tests, so it is not among the accounts that are printed
  const guest = add(['Guest', '游客'], 'guest', 'the free trial', [], 't1', { memberships: [], currentTenantId: '' })
  // The entry under the old "u" id goes first, while `guest.id` still holds it. Then the same
  // object gets the fixed id and is filed under that.
  people.delete(guest.id)
  people.set(GUEST, Object.assign(guest, { id: GUEST }))
  // Removes the last entry, so it must follow the `add` it is meant for, with no other `add`
  // between.
  tourists.pop()
  last(add('Greta Lund', 'greta', 'has projects at the European service centre only', ['zef'], 't5'), european)
  last(add(['Hanna Frost', '韩霜'], 'hanna', 'chillers: a plant of 14 in seven systems', ['water']), chillers)
  last(add(['Piet Donker', '董鹏'], 'piet', 'air compressors', ['air-compressor']), air)
  const operator: Role = {
    id: 't1-4',
    name: 'Chiller operator',
    note: 'Switches chillers on and off',
    cn: ['冷机操作员', '可开关冷水机组'],
    fixed: false,
    menus: menusOf('controlChillers', 'switchChillers'),
  }
  // Pushed into the company's own list of roles before Jule is made, because her place keeps just
  // the role's id.
  rolesOf(tenants.get('t1')!).push(operator)
  colleague(['Jule Keller', '柯珠'], 'jule', 'may only switch chillers on and off', operator, [chillers])
  last(add(['Frida Kern', '范静'], 'frida', 'fan-coils: 120 in an office building', ['fengjipanguan']), coils)

  // The units 41 to 60 of the tower, so n1001-41 to n1001-60 with the number it gets here.
  const thirdFloor = Array.from({ length: 20 }, (_, i) => `n${main.id}-${41 + i}`)
  colleague(['Ayla Demir', '戴艾'], 'ayla', 'reaches one floor of the tower only', role(3), [main], {
    units: new Set(thirdFloor),
  })
  // Spread over the defaults of a place, which are on and not outdoor, so both are turned round.
  const outside = { on: false, outdoor: true }
  colleague(['Bruno Hahn', '韩波'], 'bruno', 'an operator of the tower who is not let in now', role(2), [main], outside)
  tourists.pop()

  forgetBuildings()
}
