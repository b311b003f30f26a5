import type { IndoorUnitDetail } from '@/api/calls/devices'
import { api } from '@/api/client'
import { dict } from '@/api/dictionaries'
import { namesOf } from '@/features/control/send'
import type { CommandSpec, Items } from '@/features/control/spec'
import { t } from '@/locale'
import { session } from '@/store/session'
import { modesLeft, rows } from './rows'

/** the type of units without any lock */
export const NO_LOCKS = '26'

const savesPower = (unit: IndoorUnitDetail) => unit.isSupportEconomicRunning === 1
const feelsPeople = (unit: IndoorUnitDetail) => unit.isSupportHumanSensor === '1'

const onlyBlows = (units: readonly IndoorUnitDetail[]) => units.some((unit) => unit.isSupportLockWindMode)

/** Locks that number the speeds of a fan in another way than the speeds themselves. */
const LOCKED_SPEEDS: Readonly<Record<string, string>> = { 5: '4', 8: '14', 128: '14' }
/** the speed at which one unit runs, as its lock calls it */
function ownSpeed({ fan7SpeedSetting, lockFan7Speed }: Items): string | undefined {
  const { origin = '' } = fan7SpeedSetting ?? {}
  return [origin, LOCKED_SPEEDS[origin]].find((speed) => lockFan7Speed?.options.some(({ value }) => value === speed))
}

/** The commands of indoor units, and how they depend on each other. */
export const commands: CommandSpec<IndoorUnitDetail> = {
  async load({ nid, scene }) {
    const { data } = await (nid ? api.getListDeviceAction({ nid }) : api.getListDeviceActionByScene({ scene }))
    return data ?? []
  },
  commands: rows,
  power: 'onOff',
  // fresh-air units ("13") heat and cool nothing: their mode does not limit the temperature of the others
  modes: (units) => [
    ...new Set(units.flatMap(({ indoorType, runMode }) => (indoorType === '13' ? [] : String(runMode?.value ?? '')))),
  ],
  barred: ({ runMode }, scene, units) => [
    ...(runMode === '1' ? ['tempSetting', 'dehumiditySetting'] : runMode === '6' ? ['fan7SpeedSetting'] : []),
    // the page says how many of the units can do it: none
    ...(scene === 'batch' && !units.some(savesPower) ? ['isEconomicRunning'] : []),
    ...(scene === 'batch' && !units.some(feelsPeople) ? ['humanSensorSetting'] : []),
  ],
  along(name, value, items): Record<string, string> {
    if (value !== '1') return {}
    // with both locks at once a unit could be switched neither on nor off
    if (name === 'lockOn') return { lockOff: '0' }
    if (name === 'lockOff') return { lockOn: '0' }
    // the fan of a single unit is locked at the speed that it has
    const speed = name === 'lockFanSpeed' && ownSpeed(items)
    return speed ? { lockFan7Speed: speed } : {}
  },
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
  effects(controls, units) {
    const left = modesLeft(String(controls.find(({ name }) => name === 'lockMode')?.value))
    const turned = units.filter(
      ({ indoorType = '', runMode }) =>
        !['13', NO_LOCKS].includes(indoorType) && runMode?.value && !left.includes(String(runMode.value)),
    )
    if (!left[0] || !turned.length) return []
    return [t('control.turnsTo', { n: turned.length, mode: dict('runMode').text(left[0]), names: namesOf(turned) })]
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

/** whether the user may lock these units or, without any, units at all */
export const mayLock = (...units: readonly Pick<IndoorUnitDetail, 'rights'>[]) =>
  session.can('setLocks') && units.every((unit) => session.can('setLocks', unit))

/** Can be told to save energy. */
export const saves = (unit: IndoorUnitDetail) => savesPower(unit) || feelsPeople(unit)
