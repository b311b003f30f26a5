import type { ActionItem } from '@/api/calls/control'
import type { HeatPumpAction, HeatPumpUnit, MasterType } from '@/api/calls/heatPump'
import { api } from '@/api/client'
import { dict } from '@/api/dictionaries'
import type { ControlCalls, Power } from '@/features/control/send'
import { nothing, signOf } from '@/features/control/rows'
import {
  LISTED,
  UNSET,
  type Command,
  type Commands,
  type CommandSpec,
  type Given,
  type Values,
} from '@/features/control/spec'
import { t } from '@/locale'
import { session } from '@/store/session'
import { degrees } from '@/utils/figures'
import { DEVICE_TYPE } from './devices'
import { COOL, HEAT, HOT_WATER, isOn, isStandby, modeLook } from './unit'

/** The temperatures of each mode. The cloud may list others as the items `limits` + "LowerLimit" and "UpperLimit". */
const RANGES = {
  [COOL]: { min: 5, max: 20, limits: 'coolingTemp' },
  [HEAT]: { min: 20, max: 65, limits: 'heatingTemp' },
  [HOT_WATER]: { min: 20, max: 65, limits: 'heatWaterTemp' },
  circulating: { min: 4, max: 15, limits: 'cyWaterTemp' },
}
const LIMIT = /(Lower|Upper)Limit$/

/** Where schedules have a page of their own, it begins with narrower ones. */
const ON_ONE_PAGE: typeof RANGES = {
  ...RANGES,
  [COOL]: { ...RANGES[COOL], min: 10, max: 25 },
  [HEAT]: { ...RANGES[HEAT], max: 60 },
  [HOT_WATER]: { ...RANGES[HOT_WATER], max: 55 },
}

function limitsIn(items: readonly ActionItem[], ranges: typeof RANGES) {
  const limit = (name: string, otherwise: number) =>
    Number(items.find((item) => item.name === name)?.value || NaN) || otherwise
  return (mode: keyof typeof RANGES) => {
    const { min, max, limits: name } = ranges[mode]
    return { min: limit(`${name}LowerLimit`, min), max: limit(`${name}UpperLimit`, max), step: 1 }
  }
}

const usualMode = (type: MasterType) => (type === 'heatingWaterUnit' ? HOT_WATER : HEAT)

const modeIn = (mode: string | number | undefined, type: MasterType) =>
  !mode || String(mode) === '0' ? usualMode(type) : String(mode)

/** The values that all these units share; others are `UNSET`. Units in different modes share no temperature. */
function commonOf(type: MasterType, units: readonly HeatPumpUnit[]): Values {
  const common = (read: (unit: HeatPumpUnit) => string) => {
    const [value, ...others] = new Set(units.map(read))
    return others.length || !value ? UNSET : value
  }
  const modeSetting = common((unit) => modeIn(unit.modeSetting, type))
  return {
    onOff: common((unit) => (isOn(unit) ? '1' : '0')),
    modeSetting,
    tempSetting: modeSetting === UNSET ? UNSET : common((unit) => String(unit.tempSetting || '')),
  }
}

/** Whether a unit has a mode: some only heat or only cool. */
const can = ({ controlEnable }: HeatPumpUnit, mode: string) =>
  !(mode === COOL && controlEnable === 5) && !(mode === HEAT && controlEnable === 3)

/**
 * Turns the cloud's list into what the command editor reads: limits become a part of the temperature they limit. Units
 * that condition the air can be told to cool and to heat, whatever the cloud lists.
 */
function readItems(
  listed: readonly HeatPumpAction[],
  type: MasterType,
  unit: HeatPumpUnit | undefined,
  ranges: typeof RANGES,
): ActionItem[] {
  const isKnown = type === 'heatingWaterUnit' || listed.some(({ name }) => name === 'modeSetting')
  const list = isKnown ? listed : [...listed, { name: 'modeSetting' }]
  const modes = [COOL, HEAT].filter((val) => !unit || can(unit, val)).map((val) => ({ val, desc: {} }))
  const limits = limitsIn(list, ranges)
  const mode = modeIn(list.find(({ name }) => name === 'modeSetting')?.value, type)
  const lowest = mode in RANGES ? limits(mode as keyof typeof RANGES).min : undefined
  return list
    .filter(({ name }) => !LIMIT.test(name))
    .map((item) => {
      const propertyEnums = item.propertyEnums?.map(({ val, value = val, title, desc }) => ({
        val: value,
        desc: { ...desc, i18n: item.unit ? title : desc.i18n || title },
      }))
      const read = { ...item, propertyEnums }
      if (item.name === 'modeSetting')
        return { ...read, value: mode, ...(type !== 'heatingWaterUnit' && { propertyEnums: modes }) }
      if (item.name === 'recycleWaterTempSetting') return { ...read, limit: limits('circulating') }
      if (item.name !== 'tempSetting') return read
      const temperatures = ([COOL, HEAT, HOT_WATER] as const).map((masterValue) => ({
        masterValue,
        limit: limits(masterValue),
      }))
      return {
        ...read,
        value: unit ? item.value : (lowest ?? item.value),
        relateCtrl: [{ fromCtrlName: 'modeSetting', value: temperatures }],
      }
    })
}

const modeSign = (value: string) => ({
  glyph: value === HOT_WATER ? 'icon-zhireshuo' : `control-runMode${value}`,
})
const onOffRow: Command = {
  section: 'normal',
  title: 'page.zef.control.onOffTitle',
  look: 'power',
  usual: LISTED,
  sign: signOf('batch-onOff'),
  chip: nothing,
  log: ({ value }) => t(value === '1' ? 'page.task.detail.on' : 'page.task.detail.off'),
}
const chipOf = (glyph: string) => (value: string) => ({ text: degrees(value), glyph })
const degreesToldOf = ({ value, beside }: Given) =>
  `${t(beside.modeSetting === HOT_WATER ? 'page.heatpump.waterTempSetting' : 'page.strategic.activity.supply')} ${degrees(value)}`
const air: Commands = {
  onOff: onOffRow,
  modeSetting: {
    section: 'normal',
    title: 'page.heatpump.command.modeSetting',
    tip: 'page.heatpump.control.modeSettingTip',
    look: 'options',
    words: { [COOL]: 'page.task.detail.cool', [HEAT]: 'page.task.detail.heat' },
    usual: LISTED,
    sign: modeSign,
    chip: modeLook,
    log: ({ value }) => ({ text: dict('heatpump-runMode').text(value), glyph: modeLook(value)?.glyph }),
  },
  tempSetting: {
    section: 'normal',
    title: 'page.heatpump.command.tempSetting',
    look: 'figure',
    mode: 'modeSetting',
    unit: '℃',
    usual: LISTED,
    chip: chipOf('icon-dinuangongshui'),
    log: degreesToldOf,
  },
}
const circulating = (value: string) => `${t('page.heatPump.runningLog.recycleWaterTempSetting')} ${degrees(value)}`
const water: Commands = {
  onOff: onOffRow,
  tempSetting: {
    section: 'normal',
    title: 'page.heatpump.command.tempSetting2',
    look: 'figure',
    unit: '℃',
    usual: LISTED,
    chip: chipOf('icon-shuixianggongshui'),
    log: degreesToldOf,
  },
  waterLevelSetting: {
    section: 'normal',
    title: 'page.heatpump.command.waterLevelSetting',
    look: 'options',
    usual: LISTED,
    scale: true,
    sign: nothing,
    chip: (value) => ({ text: `${Number(value) * 25}%`, glyph: 'icon-shuiwei' }),
    log: ({ value, word }) => `${t('page.heatPump.schedule.setWater')} ${word || Number(value) * 25}%`,
  },
  recycleWaterTempSetting: {
    section: 'normal',
    title: 'page.heatpump.command.recycleWaterTempSetting',
    look: 'figure',
    unit: '℃',
    usual: LISTED,
    chip: (value) => ({ text: circulating(value), glyph: 'ti-refresh' }),
    log: ({ value }) => circulating(value),
  },
}

/** the commands of all types of heat pumps */
export const rows: Commands = { ...air, ...water }

/** `onOnePage`: for the page of a schedule that has its own calls. */
const specOf = (
  type: MasterType,
  controlType: string,
  rows: Commands,
  onOnePage = false,
): CommandSpec<HeatPumpUnit> => ({
  async load({ scene, units }) {
    const unit = scene === 'single' ? units[0] : undefined
    const { data = [] } = await api.postBatchDeviceAction(
      unit
        ? { scene: 'single', controlType: unit.productType, nid: unit.sysId }
        : {
            scene: onOnePage ? 'hp_schedule' : 'hp_batch',
            controlType,
            ...((onOnePage || scene === 'batch') && { projectCode: session.project.value?.code }),
          },
    )
    const items = readItems(data, type, unit, onOnePage ? ON_ONE_PAGE : RANGES)
    // the cloud calls a unit on standby "off", the app shows it as on
    return unit && isStandby(unit)
      ? items.map((item) => (item.name === 'onOff' ? { ...item, value: '1' } : item))
      : items
  },
  commands: rows,
  power: 'onOff',
  common: (units) => commonOf(type, units),
  pairs: true,
  // a unit on standby is shown as on: a command without "on" would end its standby and leave it off
  renews: (units) => (units.every(isOn) && units.some(isStandby) ? ['onOff'] : []),
  lacks: (name, value, units) => name === 'modeSetting' && units.length > 0 && !units.some((unit) => can(unit, value)),
  note: (name, units) =>
    name === 'modeSetting' && units.some((unit) => !can(unit, COOL)) && units.some((unit) => can(unit, COOL))
      ? t('page.heatpump.device.someHeatOnly')
      : undefined,
  // no temperature in fan mode ("1"), nor for units in different modes, since none would fit them all
  barred: ({ modeSetting }, scene) =>
    modeSetting === '1' || (scene === 'batch' && modeSetting === UNSET) ? ['tempSetting'] : [],
})

/** The commands by type of heat pump. Units can only be commanded together if they are of one type. */
const specs = (onOnePage?: boolean): Readonly<Record<MasterType, CommandSpec<HeatPumpUnit>>> => ({
  heatingUnit: specOf('heatingUnit', 'coolingHeating', air, onOnePage),
  heatingWaterUnit: specOf('heatingWaterUnit', 'heatingWater', water, onOnePage),
  moduleUnit: specOf('moduleUnit', 'module', air, onOnePage),
})
export const commands = specs()
export const commandsOnOnePage = specs(true)

const calls: ControlCalls = {
  one: (ask) => api.heatpumpDeviceControl(ask),
  many: ({ controls, nidList, projectId, deviceType }) =>
    // names each unit, never a query (`isQuery`): exactly the units counted on the screen are commanded
    api.sendBatchControl({ controls, nidList, projectId, deviceType, repeatCheck: false, isQuery: false }),
  record: api.getActionTaskRecord,
  conflicts: api.postSingleControlLockConflictCheck,
}

/** values of `onOffDesc` */
const [STOPPING, STARTING] = ['2', '3']

export const control = { deviceType: DEVICE_TYPE, calls }
/** How lists switch a unit. */
export const onOff: Power<HeatPumpUnit> = {
  ...control,
  calls: { ...calls, one: ({ nid, controls }) => api.heatpumpDeviceControl({ nid, controls }) },
  name: 'onOff',
  isOn, // as its card draws it, also while it starts or stops
  waits: (unit) => isStandby(unit) && unit.onOffDesc !== STARTING,
  turns: ({ onOffDesc }) => [STOPPING, STARTING].includes(onOffDesc),
  followers: ({ unitNameList }) => unitNameList ?? [],
}
