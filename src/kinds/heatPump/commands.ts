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
import { DEVICE_TYPE } from './devices'
import { COOL, HEAT, HOT_WATER, isOn, isStandby, modeLook } from './unit'

/** The cloud tells the range of each mode as two items of their own. */
const RANGES = {
  [COOL]: { min: 5, max: 20, told: 'coolingTemp' },
  [HEAT]: { min: 20, max: 65, told: 'heatingTemp' },
  [HOT_WATER]: { min: 20, max: 65, told: 'heatWaterTemp' },
  circulating: { min: 4, max: 15, told: 'cyWaterTemp' },
}
const LIMIT = /(Lower|Upper)Limit$/

function limitsIn(items: readonly ActionItem[]) {
  const told = (name: string, otherwise: number) =>
    Number(items.find((item) => item.name === name)?.value || NaN) || otherwise
  return (mode: keyof typeof RANGES) => {
    const { min, max, told: name } = RANGES[mode]
    return { min: told(`${name}LowerLimit`, min), max: told(`${name}UpperLimit`, max), step: 1 }
  }
}

const usualMode = (type: MasterType) => (type === 'heatingWaterUnit' ? HOT_WATER : HEAT)

const modeIn = (told: string | number | undefined, type: MasterType) =>
  !told || String(told) === '0' ? usualMode(type) : String(told)

/** What these units have in common. Where their modes differ, so does the meaning of their temperatures. */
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

/** What the cloud lists, as the editor of commands reads it: ranges stand with the figure that they belong to. */
function readItems(list: readonly HeatPumpAction[], type: MasterType, isUnit: boolean): ActionItem[] {
  const limits = limitsIn(list)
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
      if (item.name === 'modeSetting') return { ...read, value: mode }
      if (item.name === 'recycleWaterTempSetting') return { ...read, limit: limits('circulating') }
      if (item.name !== 'tempSetting') return read
      const ranges = ([COOL, HEAT, HOT_WATER] as const).map((masterValue) => ({
        masterValue,
        limit: limits(masterValue),
      }))
      return {
        ...read,
        value: isUnit ? item.value : (lowest ?? item.value),
        relateCtrl: [{ fromCtrlName: 'modeSetting', value: ranges }],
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
const degrees = (glyph: string) => (value: string) => ({ text: `${value}℃`, glyph })
const degreesToldOf = ({ value, beside }: Given) =>
  `${t(beside.modeSetting === HOT_WATER ? 'page.heatpump.waterTempSetting' : 'page.strategic.activity.supply')} ${value}℃`
const air: Commands = {
  onOff: onOffRow,
  modeSetting: {
    section: 'normal',
    title: 'page.heatpump.command.modeSetting',
    tip: 'page.heatpump.control.modeSettingTip',
    look: 'options',
    usual: LISTED,
    sign: modeSign,
    chip: modeLook,
    log: ({ value }) => ({ text: dict('heatpump-runMode').text(value), glyph: modeLook(value)?.glyph }),
  },
  tempSetting: {
    section: 'normal',
    title: 'page.heatpump.command.tempSetting',
    look: 'figure',
    unit: '℃',
    usual: LISTED,
    chip: degrees('icon-dinuangongshui'),
    log: degreesToldOf,
  },
}
const water: Commands = {
  onOff: onOffRow,
  tempSetting: {
    section: 'normal',
    title: 'page.heatpump.command.tempSetting2',
    look: 'figure',
    unit: '℃',
    usual: LISTED,
    chip: degrees('icon-shuixianggongshui'),
    log: degreesToldOf,
  },
  waterLevelSetting: {
    section: 'normal',
    title: 'page.heatpump.command.waterLevelSetting',
    look: 'options',
    usual: LISTED,
    sign: nothing,
    chip: (value) => ({ text: `${Number(value) * 25}%`, glyph: 'icon-shuiwei' }),
    log: ({ value }) => `${t('page.heatPump.schedule.setWater')} ${Number(value) * 25}%`,
  },
  recycleWaterTempSetting: {
    section: 'normal',
    title: 'page.heatpump.command.recycleWaterTempSetting',
    look: 'figure',
    unit: '℃',
    usual: LISTED,
    chip: nothing,
    log: ({ value }) => `${t('page.heatPump.runningLog.recycleWaterTempSetting')} ${value}℃`,
  },
}

/** what heat pumps of any type are told */
export const rows: Commands = { ...air, ...water }

const scenes = { single: 'single', batch: 'hp_batch', quick: 'hp_batch', schedule: 'hp_schedule' } as const

const specOf = (type: MasterType, controlType: string, rows: Commands): CommandSpec<HeatPumpUnit> => ({
  async load({ scene, units }) {
    const unit = scene === 'single' ? units[0] : undefined
    const ask = unit
      ? { controlType: unit.productType, nid: unit.sysId }
      : { controlType, projectCode: session.project.value?.code }
    const { data = [] } = await api.postBatchDeviceAction({ scene: scenes[scene], ...ask })
    const items = readItems(data, type, !!unit)
    // a unit that stands by is on for its owner
    return unit && isStandby(unit)
      ? items.map((item) => (item.name === 'onOff' ? { ...item, value: '1' } : item))
      : items
  },
  commands: rows,
  power: 'onOff',
  common: (units) => commonOf(type, units),
  pairs: true,
  // what stands by is shown as on, and would rest for good if it were told anything else alone
  renews: (units) => (units.every(isOn) && units.some(isStandby) ? ['onOff'] : []),
  // air alone has no temperature, nor have units in different modes one that fits them all
  barred: ({ modeSetting }, scene) =>
    modeSetting === '1' || (scene === 'batch' && modeSetting === UNSET) ? ['tempSetting'] : [],
})

/** What heat pumps can be told, alone or together: units of one type, since the others have other commands. */
export const commands: Readonly<Record<MasterType, CommandSpec<HeatPumpUnit>>> = {
  heatingUnit: specOf('heatingUnit', 'coolingHeating', air),
  heatingWaterUnit: specOf('heatingWaterUnit', 'heatingWater', water),
  moduleUnit: specOf('moduleUnit', 'module', air),
}

/** The cloud's calls for commands to heat pumps. Each is a task, whose record is read like any other. */
const calls: ControlCalls = {
  one: (ask) => api.heatpumpDeviceControl(ask),
  many: ({ controls, nidList, projectId, deviceType }) =>
    // the units are always named one by one: what was counted on the screen is what is commanded
    api.sendBatchControl({ controls, nidList, projectId, deviceType, repeatCheck: false, isQuery: false }),
  record: api.getActionTaskRecord,
  conflicts: api.postSingleControlLockConflictCheck,
}

/** what a unit says that is about to run */
const STARTING = '3'

export const control = { deviceType: DEVICE_TYPE, calls }
/** What stands by is drawn as on, but a tap wakes it: that is what somebody wants who sees it waiting, not starting. */
export const onOff: Power<HeatPumpUnit> = {
  ...control,
  name: 'onOff',
  isOn: (unit) => unit.onOff === '1' || unit.onOffDesc === STARTING,
}
