import type { TaskCommand } from '@/api/calls/tasks'
import { pick, t } from '@/locale'
import { join } from '@/utils/words'

/** The commands of a task in words: what was set, locked and saved. */
export interface CommandRow {
  text: string
  glyph?: string
}
export interface CommandRows {
  basic: CommandRow[]
  lock: string[]
  eco: string[]
}

const HRV: Record<string, string> = {
  1: 'icon-mianfeizhileng',
  2: 'icon-rejiaohuan',
  3: 'icon-pangtong',
  7: 'icon-zidong',
}
const GLYPHS: Record<string, (value: string) => string | undefined> = {
  onOff: () => undefined,
  runMode: (value) => `icon-runMode-${value}`,
  hrv_runMode: (value) => HRV[value],
  fan7SpeedSetting: (value) => `icon-fan7SpeedSetting-${value}`,
  fanSpeedSetting: (value) => `icon-fan7SpeedSetting-${value}`,
  swingUpDown: () => 'icon-swingUpDown-7',
  swingLeftRight: () => 'icon-swingLeftRight-14',
}

const wordOf = ({ propertyEnums, value }: TaskCommand) => pick(propertyEnums?.find(({ val }) => val === value)?.desc)

function basicRow(command: TaskCommand): CommandRow | undefined {
  const { name, value } = command
  if (name === 'tempSetting') return { text: `${value}°C` }
  const word = wordOf(command)
  if (/^fan7?SpeedSetting$/.test(name) && Number(value) === 0) return undefined
  if (name in GLYPHS) return word ? { text: word, glyph: GLYPHS[name]!(value) } : undefined
  // a command that only one kind of equipment has
  const title = pick(command.title)
  return title && !ecoRow(command) ? { text: `${title} ${word || `${value}${command.unit ?? ''}`}` } : undefined
}

function lockRow(command: TaskCommand, _: number, all: readonly TaskCommand[]): string {
  const { name, value, unit = '' } = command
  const title = pick(command.title)
  const off = value === '0'
  switch (name) {
    case 'lockFan7Speed':
      return off ? '' : `${title} (${wordOf(command) || value})`
    case 'lockHeatingTempUpperLimit':
    case 'lockCoolingTempLowerLimit':
      return off ? '' : `${title} (${value}${unit})`
    case 'isLockHeatingTempUpper':
      return off ? t('pages.fcu.task-detail.utils.解除温度上限锁定') : ''
    case 'isLockCoolingTempLower':
      return off ? t('pages.fcu.task-detail.utils.解除温度下限锁定') : ''
    case 'lockOff':
      return t(off ? 'page.task.detail.unLockOff' : 'page.device.detail.onlyLockedOff')
    case 'lockOn':
      return t(off ? 'pages.reports.task-detail.utils.解除只响应开机' : 'page.device.respOn')
  }
  if (off) return join(t('pages.reports.task-detail.utils.解除'), title)
  // its value may have a row of its own
  if (name === 'lockFanSpeed')
    return all.some((other) => other.name === 'lockFan7Speed') ? '' : `${title} (${wordOf(command) || value})`
  return name === 'lockMode' || name === 'hrv_lockMode' ? wordOf(command) : title
}

function ecoRow(command: TaskCommand): string {
  switch (command.name) {
    case 'isEconomicRunning':
      return t(command.value === '1' ? 'page.task.detail.ecoOpen' : 'page.task.detail.ecoClose')
    case 'humanSensorSetting':
      return t(command.value === '0' ? 'page.task.detail.humanSensorClose' : 'page.task.detail.humanSensorOpen')
    case 'nomanStopDelayTimeSetting':
    case 'nomanStopDelayTimeSettingNormal':
      return `${t('page.task.detail.nomanStopDelayTimeSetting')} ${wordOf(command)}`
    case 'humanSensorNomanTime':
    case 'humanSensorNomanTimeNormal':
      return `${t('page.task.detail.humanSensorNomanTime')} ${wordOf(command)}`
    case 'humanSensorDiffTemp':
      return wordOf(command)
    default:
      return ''
  }
}

export function commandRows(commands: readonly TaskCommand[]): CommandRows {
  const locks = commands.filter(({ name }) => /lock/i.test(name))
  const others = commands.filter((command) => !locks.includes(command))
  return {
    // the temperature leads
    basic: [...others]
      .sort((a, b) => Number(b.name === 'tempSetting') - Number(a.name === 'tempSetting'))
      .flatMap((command) => basicRow(command) ?? []),
    lock: locks.map(lockRow).filter(Boolean),
    eco: others.map(ecoRow).filter(Boolean),
  }
}
