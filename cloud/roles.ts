/*
 * Numbers the rights that a role can be given and answers what a role's set of numbers permits.
 * The rows are flattened once at load into maps from number to right and back, and the lookups go
 * through these. Roles store only the numbers: `menuTree` turns them into the menu for display,
 * `rightsIn` turns them back into rights. The roles of a tenant are made on first request and kept
 * on the tenant itself.
 */
import type { MenuItem } from '../src/api/calls/members'
import type { KindId } from '../src/config/kinds'
import { allRights, rights, type Right } from '../src/config/rights'
import type { Role, Tenant } from './people'

/** What a role can be allowed: type, right, names, kinds of equipment, and what stands beneath. */
type Row = [type: 1 | 2 | 3, right: Right, en: string, cn: string, tags: string, below?: Row[]]
const ZEF = 'zef,zir'
const ROOMS = 'zef,zir,fengjipanguan'
/**
 * The place of a row decides its id, counted from 1 with the rows beneath it right after it:
 * `setLocks` is 1, `lockFan` 2, `lockPower` 3. A row put in the middle shifts the later ids, and
 * sets of ids already held would then mean other rights.
 */
const ROWS: Row[] = [
  [2, 'setLocks', 'Set locks', '高级控制（锁定）', ZEF, [[3, 'lockFan', 'Lock the fan speed', '风速锁定', ZEF]]],
  [3, 'lockPower', 'Lock the power', '开关机锁定', ROOMS],
  [3, 'changeGroups', 'Change groups', '分组管理', ROOMS],
  [3, 'nameUnits', 'Rename devices', '设备编辑', ROOMS],
  [
    1,
    'controlChillers',
    'Control of chillers',
    '水机控制',
    'water',
    [
      [3, 'switchChillers', 'Switch chillers on and off', '水机开关机', 'water'],
      [3, 'setChillers', 'Set modes and values of chillers', '水机参数控制', 'water'],
    ],
  ],
  [1, 'diagnoseChillers', 'Diagnosis of chillers', '水机故障诊断', 'water'],
  [1, 'askAssistant', 'AI assistant', 'AI助手', 'zef'],
  [
    1,
    'openEnergyHome',
    'Energy home',
    '节能首页',
    'zef',
    [
      [3, 'planSwitchOff', 'Schedules that save energy', '智能关机日程', 'zef'],
      [3, 'lockTemperatures', 'Temperature locks that save energy', '批量锁定温度上下限', 'zef'],
    ],
  ],
  [
    1,
    'managePeople',
    'Account permissions',
    '账号权限',
    'common',
    [
      [3, 'editRoles', 'Change what a role may do', '编辑角色权限', 'common'],
      [3, 'removePeople', 'Remove people from a role', '移除角色成员', 'common'],
    ],
  ],
]

const flat = (rows: readonly Row[]): Row[] => rows.flatMap((row) => [row, ...flat(row[5] ?? [])])
const items = new Map(flat(ROWS).map(([, right, , , tags], i) => [i + 1, { right, kinds: tags.split(',') }]))
/**
 * Were a right to stand in two rows, the later id would win here.
 */
const idOf = new Map([...items].map(([id, { right }]) => [right, id]))
for (const right of allRights)
  if (!idOf.has(right)) throw new Error(`No role can be given "${right}": it needs a row here`)

/** Whether a right exists for a kind of equipment. Where it does not, nobody needs it. */
export function isGivenIn(kind: KindId, right: Right): boolean {
  const { kinds } = items.get(idOf.get(right)!)!
  // Kinds are compared whole, and `common` counts for whatever kind is asked about.
  return kinds.includes(kind) || kinds.includes('common')
}

/** The menu tree, or the part of it that a role holds. */
export function menuTree(language: 'en' | 'cn', held?: ReadonlySet<number>, rows: readonly Row[] = ROWS): MenuItem[] {
  return rows.flatMap(([type, right, en, cn, tags, below = []]) => {
    const id = idOf.get(right)!
    const subList = menuTree(language, held, below)
    // An item that is not held gives way to its held children, which move up a level: with only 2
    // held, `lockFan` stands at the top without `setLocks`.
    if (held && !held.has(id)) return subList
    return [
      { id, url: rights[right].codes[0], type, name: language === 'cn' ? cn : en, tags: tags.split(','), subList },
    ]
  })
}
export const isMenu = (id: number) => items.has(id)

export const rightsIn = (menus: Iterable<number>): Right[] =>
  [...menus].flatMap((id) => {
    // Ids without a row drop out silently.
    return items.get(id)?.right ?? []
  })
export const rightsOf = (role: Role | undefined) => rightsIn(role?.menus ?? [])
const PEOPLE: readonly Right[] = ['managePeople', 'editRoles', 'removePeople']

export const MANAGER = 'APPLICATION_MANAGER'
/** The menu items behind rights. */
export const menusOf = (...list: readonly Right[]) => new Set(list.map((right) => idOf.get(right)!))

/**
 * Later calls get the same array, so changes to a role in it last.
 */
export const rolesOf = (tenant: Tenant): Role[] =>
  (tenant.roles ??= [
    {
      id: `${tenant.id}-1`,
      name: 'Application manager',
      note: 'May do everything in the project',
      cn: ['应用管理员', '拥有项目的全部权限'],
      code: MANAGER,
      fixed: true,
      menus: new Set(items.keys()),
    },
    {
      id: `${tenant.id}-2`,
      name: 'Building operator',
      note: 'The whole project, with locks',
      cn: ['楼宇运维', '整个项目，可锁定'],
      fixed: true,
      menus: menusOf(...allRights.filter((right) => !PEOPLE.includes(right))),
    },
    {
      id: `${tenant.id}-3`,
      name: 'Floor colleague',
      note: 'Operates the chosen devices, sets no locks',
      cn: ['楼层同事', '操作所选设备，不可锁定'],
      fixed: false,
      menus: new Set(),
    },
  ])

export const roleTexts = ({ name, note, cn }: Role, language: 'en' | 'cn') => {
  // Falls back to `name` and `note` for English and for roles without Chinese texts.
  const [roleName, roleDesc] = (language === 'cn' && cn) || [name, note]
  return { roleName, roleDesc }
}
