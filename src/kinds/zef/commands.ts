import type { IndoorUnitDetail } from '@/api/calls/devices'
import type { ActionItem } from '@/api/calls/control'
import { api } from '@/api/client'
import type { Box, CommandSpec, Scene } from '@/features/control/editor'
import { speedLook } from '@/features/control/speeds'
import { t } from '@/locale'
import { session } from '@/store/session'

/** Units whose lock modes are numbered like their run modes. */
const MODEL_IDS_LIKE_RUN_MODES: readonly string[] = ['zef-v8', 'zef-v8s', 'zef-v8-dx', 'zef-v8-duct', 'zef-v8-mini']
export const locksLikeModes = (unit?: Pick<IndoorUnitDetail, 'modelId'>) =>
  MODEL_IDS_LIKE_RUN_MODES.includes(unit?.modelId ?? '')

/** in the order in which they are sent */
const ECO = [
  'isEconomicRunning',
  'humanSensorNomanTime',
  'humanSensorNomanTimeNormal',
  'humanSensorDiffTemp',
  'humanSensorSetting',
  'nomanStopDelayTimeSetting',
  'nomanStopDelayTimeSettingNormal',
]

const delay: Pick<Box, 'look' | 'columns' | 'plain'> = { look: 'options', columns: 3, plain: true }
const away = { box: 'humanSensorSetting', while: ['1'] }
const gone = { box: 'humanSensorSetting', while: ['2'] }

const glyphs: Record<string, string> = {
  runMode: 'control-runMode',
  swingUpDown: 'control-swingUpDown',
  onOff: 'batch-onOff',
}

function glyphOf(name: string, value: string, unit?: IndoorUnitDetail): string | undefined {
  if (/^hrv_(run|lock)Mode$/.test(name)) return value === '7' ? 'control-runMode7' : `control-hrv_runMode${value}`
  if (name === 'lockMode') {
    return `control-runMode${locksLikeModes(unit) ? value : ({ 1: 2, 2: 3, 3: 1 } as Record<string, number>)[value]}`
  }
  return name in glyphs ? glyphs[name] + value : undefined
}

/**
 * Locks of modes are opened by their own switch: "unlocked" is none of their modes. And a schedule keeps no "0" but that of
 * the power: what could not be saved is not offered.
 */
export const offeredIn = (scene: Scene, items: readonly ActionItem[]) =>
  items.map((item) =>
    /^(hrv_)?lockMode$/.test(item.name) || (scene === 'schedule' && item.name === 'sterilizationSetting')
      ? { ...item, propertyEnums: item.propertyEnums?.filter(({ val }) => val !== '0') }
      : item,
  )

const savesPower = (unit: IndoorUnitDetail) => unit.isSupportEconomicRunning === 1
const feelsPeople = (unit: IndoorUnitDetail) => unit.isSupportHumanSensor === '1'

const onlyBlows = (units: readonly IndoorUnitDetail[]) => units.some((unit) => unit.isSupportLockWindMode)

/** What indoor units can be told, alone or together. */
export const commands: CommandSpec<IndoorUnitDetail> = {
  async load({ nid, scene }) {
    const { data } = await (nid ? api.getListDeviceAction({ nid }) : api.getListDeviceActionByScene({ scene }))
    return offeredIn(scene, data ?? []).sort((a, b) => ECO.indexOf(a.name) - ECO.indexOf(b.name))
  },
  sectionOf: (name) => (/lock/i.test(name) ? 'lock' : ECO.includes(name) ? 'eco' : 'normal'),
  power: 'onOff',
  boxes: {
    normal: [
      { name: 'onOff', title: 'page.zef.control.onOffTitle', look: 'power' },
      { name: 'runMode', title: 'page.command.runModeTitle', look: 'options' },
      { name: 'hrv_runMode', title: 'page.command.hrv_runModeTitle', look: 'options' },
      { name: 'tempSetting', title: 'page.shortcuts.makeTemp', look: 'figure', unit: '℃' },
      { name: 'dehumiditySetting', title: 'page.zef.control.dehumiditySetting', look: 'figure', unit: '%' },
      { name: 'fan7SpeedSetting', title: 'page.schedule.instruct.windSpeedSetting', look: 'options' },
      { name: 'swingUpDown', title: 'page.zef.control.swingUpDown', look: 'options' },
      { name: 'sterilizationSetting', title: 'page.control.sterilizationSetting', look: 'options', columns: 2 },
    ],
    lock: [
      { name: 'lockOn', title: 'page.device.respOn', tip: 'page.zef.control.lockOnTip', look: 'lock' },
      { name: 'lockOff', title: 'page.device.respOff', tip: 'page.zef.control.lockOffTip', look: 'lock' },
      {
        name: 'lockMode',
        title: 'page.device.detail.lockedMode',
        tip: 'page.zef.control.lockModeTip',
        look: 'lock',
        columns: 2,
      },
      {
        name: 'isLockCoolingTempLower',
        title: 'page.command.isLockCoolingTempLowerTitle',
        tip: 'page.zef.control.isLockCoolingTempLowerTip',
        look: 'lock',
      },
      {
        name: 'lockCoolingTempLowerLimit',
        title: 'page.command.isLockCoolingTempLowerTitle',
        look: 'figure',
        unit: '℃',
        inside: { box: 'isLockCoolingTempLower', while: ['1'] },
        plain: true,
        reverse: true,
      },
      {
        name: 'isLockHeatingTempUpper',
        title: 'page.command.isLockHeatingTempUpperTitle',
        tip: 'page.zef.control.isLockHeatingTempUpperTip',
        look: 'lock',
      },
      {
        name: 'lockHeatingTempUpperLimit',
        title: 'page.command.isLockHeatingTempUpperTitle',
        look: 'figure',
        unit: '℃',
        inside: { box: 'isLockHeatingTempUpper', while: ['1'] },
        plain: true,
      },
      {
        name: 'lockFanSpeed',
        title: 'page.device.detail.lockedWindSpeed',
        tip: 'page.zef.control.lockFanSpeedTip',
        look: 'lock',
      },
      {
        name: 'lockFan7Speed',
        title: 'page.device.detail.lockedWindSpeed',
        look: 'options',
        inside: { box: 'lockFanSpeed', while: ['1'] },
        plain: true,
      },
      {
        name: 'lockRemoteController',
        title: 'page.device.disableRemoteControl',
        tip: 'page.zef.control.lockRemoteControllerTip',
        look: 'lock',
      },
      {
        name: 'lockLineController',
        title: 'page.device.disableLineControl',
        tip: 'page.zef.control.lockLineControllerTip',
        look: 'lock',
      },
      { name: 'hrv_lockMode', title: 'page.command.lock_hrvModeTitle', look: 'lock' },
    ],
    eco: [
      { name: 'isEconomicRunning', title: 'page.command.eco_isEconomicRunningTitle', look: 'options', columns: 2 },
      {
        name: 'humanSensorSetting',
        title: 'page.command.eco_humanSensorSetting',
        tip: 'page.zef.control.humanSensorSettingTip',
        look: 'options',
        columns: 2,
      },
      ...(['humanSensorNomanTime', 'humanSensorNomanTimeNormal'] as const).map((name): Box => ({
        ...delay,
        name,
        title: 'page.command.eco_humanSensorNomanTime',
        tip: 'page.zef.control.humanSensorNomanTimeTip',
        inside: away,
      })),
      {
        name: 'humanSensorDiffTemp',
        title: 'page.command.eco_humanSensorDiffTemp',
        tip: 'page.zef.control.humanSensorDiffTempTip',
        look: 'figure',
        unit: '℃',
        inside: away,
        plain: true,
      },
      ...(['nomanStopDelayTimeSetting', 'nomanStopDelayTimeSettingNormal'] as const).map((name): Box => ({
        ...delay,
        name,
        title: 'page.command.eco_nomanStopDelayTimeSetting',
        tip: 'page.zef.control.nomanStopDelayTimeSettingTip',
        inside: gone,
      })),
    ],
  },
  defaults: {
    onOff: '1',
    runMode: '2',
    tempSetting: '26',
    fan7SpeedSetting: '1',
    swingUpDown: '1',
    hrv_runMode: 'unset',
    dehumiditySetting: 'unset',
    sterilizationSetting: 'unset',
    isEconomicRunning: 'unset',
    nomanStopDelayTimeSetting: '0',
    nomanStopDelayTimeSettingNormal: '0',
    humanSensorNomanTime: '0',
    humanSensorNomanTimeNormal: '0',
    humanSensorDiffTemp: '0',
    humanSensorSetting: 'unset',
    lockOn: 'unset',
    lockOff: 'unset',
    isLockCoolingTempLower: 'unset',
    isLockHeatingTempUpper: 'unset',
    lockLineController: 'unset',
    lockRemoteController: 'unset',
    lockFanSpeed: 'unset',
    lockFan7Speed: '1',
    lockCoolingTempLowerLimit: '26',
    lockHeatingTempUpperLimit: '26',
    lockMode: 'unset',
    hrv_lockMode: 'unset',
  },
  option(name, value, label, unit) {
    if (name === 'isEconomicRunning')
      return { value, label: t(value === '1' ? 'page.task.detail.ecoOpen' : 'page.task.detail.ecoClose') }
    if (name === 'sterilizationSetting')
      return {
        value,
        label: t(value === '1' ? 'page.control.sterilizationSetting.text1' : 'page.control.sterilizationSetting.text0'),
      }
    if (/^(fan7SpeedSetting|lockFan7Speed)$/.test(name))
      return { value, label: label.replace('风', ''), ...speedLook(value) }
    return { value, label, glyph: glyphOf(name, value, unit) }
  },
  may(name, scene) {
    if (scene === 'quick' || scene === 'schedule') return true
    if (name === 'lockOn' || name === 'lockOff') return session.can('lockPower')
    if (name === 'lockFanSpeed' || name === 'lockFan7Speed') return session.can('lockFan')
    return true
  },
  barred: ({ runMode }) =>
    runMode === '1' ? ['tempSetting', 'dehumiditySetting'] : runMode === '6' ? ['fan7SpeedSetting'] : [],
  // a unit that answers to neither on nor off could not be reached any more
  along: (name, value): Record<string, string> =>
    value !== '1' ? {} : name === 'lockOn' ? { lockOff: '0' } : name === 'lockOff' ? { lockOn: '0' } : {},
  hidden: ({ runMode }, scene, allowed) =>
    (scene === 'batch' && runMode === '1') || allowed('isEconomicRunning')?.size === 0 ? ['isEconomicRunning'] : [],
  lacks: (name, value, units) => name === 'lockMode' && value === '3' && !onlyBlows(units),
  note: (name, units, { lockMode }) =>
    name === 'lockMode' && units.length > 1 && lockMode !== '0' && onlyBlows(units)
      ? t('page.zef.control.lockModeTip2')
      : undefined,
  capable(name, units) {
    if (name === 'isEconomicRunning')
      return {
        count: 'page.command.eco_isEconomicRunningTitle2',
        title: 'page.zef.control.ecoDevicesTitle2',
        units: units.filter(savesPower),
      }
    if (name === 'humanSensorSetting')
      return {
        count: 'page.command.eco_humanSensorSetting2',
        title: 'page.zef.control.ecoDevicesTitle1',
        units: units.filter(feelsPeople),
      }
    return undefined
  },
  reading(name, unit) {
    const dx = unit.indoorType === '26'
    if (name === 'dehumiditySetting') return dx ? text(unit.humidity?.value) : undefined
    if (name !== 'tempSetting' || unit.indoorType === '13') return undefined
    return text((dx ? unit.t1Temp : unit.roomTemp)?.value)
  },
  lockedRange(name, { runMode }, items) {
    if (name !== 'tempSetting') return undefined
    const limit = (lock: string, value: string) =>
      items[lock]?.origin === '1' ? Number(items[value]?.origin) || undefined : undefined
    if (runMode === '2') return { min: limit('isLockCoolingTempLower', 'lockCoolingTempLowerLimit') }
    if (runMode === '3') return { max: limit('isLockHeatingTempUpper', 'lockHeatingTempUpperLimit') }
    return undefined
  },
}

const text = (value?: string | number) => (value === undefined ? undefined : String(value))

export const mayLock = () => session.can('setLocks')

/** Can be told to save energy. */
export const saves = (unit: IndoorUnitDetail) => savesPower(unit) || feelsPeople(unit)
