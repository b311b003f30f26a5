import type { MenuItem } from '../src/api/calls/members'
import type { Role, Tenant } from './people'

/** Everything that a role can open: type, code, names, kinds of equipment, and what stands beneath. */
type Row = [type: 1 | 2 | 3, code: string, en: string, cn: string, tags: string, below?: Row[]]
const ZEF = 'zef,zir'
const ROOMS = 'zef,zir,fengjipanguan'
const ROWS: Row[] = [
  [
    1,
    'app-zef-device',
    'Devices',
    '设备',
    ROOMS,
    [
      [
        2,
        'app-zef-device-indoorList_advanceControl',
        'Set locks',
        '高级控制（锁定）',
        ZEF,
        [[3, 'DeviceManage-device-indoorList-deviceFanSpeedLock', 'Lock the fan speed', '风速锁定', ZEF]],
      ],
      [3, 'app-zef-device-indoorList-deviceOnOffLock', 'Lock the power', '开关机锁定', ROOMS],
      [3, 'app-zef-device-group', 'Change groups', '分组管理', ROOMS],
      [3, 'app-zef-device-edit', 'Rename devices', '设备编辑', ROOMS],
    ],
  ],
  [
    1,
    'waterDevice-control',
    'Control of chillers',
    '水机控制',
    'water',
    [
      [3, 'waterDevice-control-onOff', 'Switch chillers on and off', '水机开关机', 'water'],
      [3, 'waterDevice-control-basic', 'Set modes and values of chillers', '水机参数控制', 'water'],
    ],
  ],
  [1, 'app-water-fault-diagnosis', 'Diagnosis of chillers', '水机故障诊断', 'water'],
  [1, 'velacor-aiChat', 'AI assistant', 'AI助手', 'zef'],
  [
    1,
    'velacor_energyModel',
    'Energy home',
    '节能首页',
    'zef',
    [
      [3, 'velacor_createSmartSchedule', 'Schedules that save energy', '智能关机日程', 'zef'],
      [3, 'velacor_energyBatchControl', 'Temperature locks that save energy', '批量锁定温度上下限', 'zef'],
    ],
  ],
  [
    1,
    '/auth-center',
    'Account permissions',
    '账号权限',
    'common',
    [
      [3, 'authCenter_edit', 'Change what a role may do', '编辑角色权限', 'common'],
      [3, 'authCenter_remove', 'Remove people from a role', '移除角色成员', 'common'],
    ],
  ],
]

// the older names of the same rights
const ALSO: Record<string, string> = {
  'app-zef-device-indoorList_advanceControl': 'DeviceMagege-device-indoorList_advanceControl',
  'app-zef-device-indoorList-deviceOnOffLock': 'DeviceManage-device-indoorList-deviceOnOffLock',
  'app-zef-device-group': 'DeviceMagege-device-indoorGroup_editDeviceGroup',
  'app-zef-device-edit': 'DeviceMagege-device-indoorGroup_editDeviceName',
}

const codes = new Map<number, string>()
const note = (rows: readonly Row[]) => {
  for (const [, code, , , , below] of rows) {
    codes.set(codes.size + 1, code)
    note(below ?? [])
  }
}
note(ROWS)
const idOf = new Map([...codes].map(([id, code]) => [code, id]))

/** The menu tree, or the part of it that a role holds. */
export function menuTree(language: 'en' | 'cn', held?: ReadonlySet<number>, rows: readonly Row[] = ROWS): MenuItem[] {
  return rows.flatMap(([type, url, en, cn, tags, below = []]) => {
    const id = idOf.get(url)!
    const subList = menuTree(language, held, below)
    if (held && !held.has(id)) return subList
    return [{ id, url, type, name: language === 'cn' ? cn : en, tags: tags.split(','), subList }]
  })
}
/** The menu items behind the rights that somebody holds. */
export const menusBehind = (rights: readonly string[]) =>
  new Set([...codes].flatMap(([id, code]) => (rights.includes(code) ? id : [])))
export const isMenu = (id: number) => codes.has(id)

export const codesOf = (menus: Iterable<number>): string[] =>
  [...menus].flatMap((id) => {
    const code = codes.get(id)
    return code ? [code, ...(ALSO[code] ? [ALSO[code]] : [])] : []
  })
export const rightsOf = (role: Role | undefined) => codesOf(role?.menus ?? [])

export const MANAGER = 'APPLICATION_MANAGER'
export const menusOf = (...list: string[]) => new Set(list.map((code) => idOf.get(code)!))

export const rolesOf = (tenant: Tenant): Role[] =>
  (tenant.roles ??= [
    {
      id: `${tenant.id}-1`,
      name: 'Application manager',
      note: 'Reaches every project and may do everything',
      cn: ['应用管理员', '拥有全部项目和全部权限'],
      code: MANAGER,
      fixed: true,
      menus: new Set(codes.keys()),
    },
    {
      id: `${tenant.id}-2`,
      name: 'Building operator',
      note: 'The whole project, with locks',
      cn: ['楼宇运维', '整个项目，可锁定'],
      fixed: true,
      menus: new Set([...codes.keys()].filter((id) => !/auth/i.test(codes.get(id)!))),
    },
    {
      id: `${tenant.id}-3`,
      name: 'Floor colleague',
      note: 'Operates the chosen devices, sets no locks',
      cn: ['楼层同事', '操作所选设备，不可锁定'],
      fixed: false,
      menus: menusOf('app-zef-device'),
    },
  ])

export const roleTexts = ({ name, note, cn }: Role, language: 'en' | 'cn') => {
  const [roleName, roleDesc] = (language === 'cn' && cn) || [name, note]
  return { roleName, roleDesc }
}
