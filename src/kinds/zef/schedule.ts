import type { ControlItem } from '@/api/calls/control'
import type { GroupNode } from '@/api/calls/devices'
import { api } from '@/api/client'
import { dict } from '@/api/dictionaries'
import type { Chip } from '@/features/schedules/commands/command'
import {
  editorOf,
  type Group,
  type ScheduleKind,
  type Unit,
  type UnitTree,
  type UnitType,
} from '@/features/schedules/kind'
import { t, type TextKey } from '@/locale'
import { commands } from './commands'

const MODES: Readonly<Record<string, Omit<Chip, 'text'>>> = {
  1: { look: 'wind', glyph: 'icon-moshisongfeng-xiao' },
  2: { look: 'cool', glyph: 'icon-moshizhileng-xiao' },
  3: { look: 'heat', glyph: 'icon-moshizhire-xiao' },
  6: { look: 'dry', glyph: 'icon-moshichushixiao' },
  7: { look: 'auto', glyph: 'control-runMode7' },
}
const AIR_MODES: Readonly<Record<string, Chip['look']>> = { 1: 'cool', 2: 'heat', 3: 'dry', 7: 'auto' }

const speedChip = (value: string): Chip => ({
  text: value === '8' ? t('page.task.detail.speedAuto') : t(`page.task.detail.speed${value}` as TextKey),
  glyph: 'icon-fengsu-xiao',
})

export function chipOf({ name, value: given }: ControlItem): Chip | undefined {
  const value = String(given)
  if (name === 'runMode') return MODES[value] && { ...MODES[value], text: dict('runMode').text(value) }
  if (name === 'hrv_runMode' && value in AIR_MODES) {
    const glyph = value === '7' ? 'control-runMode7' : `control-hrv_runMode${value}`
    return { text: dict('hrv_runMode').text(value), glyph, look: AIR_MODES[value] }
  }
  if (name === 'tempSetting') return { text: `${value}℃`, glyph: 'icon-wendu-xiao' }
  return name === 'fan7SpeedSetting' && /^[1-8]$/.test(value) ? speedChip(value) : undefined
}

/** The groups of a project as schedules take them. */
export const groupsFrom = (nodes: readonly GroupNode[], type: string): Group[] =>
  nodes.map(({ id, name, children, groupDeviceDtoList }) => ({
    id,
    name,
    groups: groupsFrom(children ?? [], type),
    units: (groupDeviceDtoList ?? []).map((one): Unit => ({
      nid: one.deviceNid,
      sn: one.deviceSn ?? '',
      name: one.deviceName,
      type,
      vrfIndoorTypeName: one.vrfIndoorTypeName,
    })),
  }))

export const indoorTree: UnitTree = {
  types: ['indoor'],
  async load({ id: projectId, code: projectCode }) {
    const ask = { projectId, projectCode, deviceType: 'indoor', showUngroup: true }
    const { data } = await api.getTreeWithDevice2({ ...ask, showUngroupDevice: true, showUnGroupDevice: true })
    return groupsFrom(data ?? [], 'indoor')
  },
}

export const indoorUnits: UnitType = {
  editor: editorOf(commands),
  chipOf,
}

/** The cloud's calls for the schedules of indoor units, alone or beside others. */
export const calls: ScheduleKind['calls'] = {
  read: api.getById,
  conflicts: api.qryConflictSchedule,
  add: api.scheduleAdd,
  update: api.scheduleUpdate,
  remove: api.calendarDelete,
  enable: api.enableSchedule,
  enableCommand: api.enableScheduleTask,
  period: api.calendarPeriod,
}

export const schedules: ScheduleKind = {
  calls,
  page: 'pages/zef-schedule-detail/index',
  trees: [indoorTree],
  types: { indoor: indoorUnits },
  typeOf: () => 'indoor',
  usage: { page: 'SCHEDULE', prefix: 'ZEF' },
}
