import { api } from '@/api/client'
import type { ControlItem } from '@/api/calls/control'
import type { SavingUnit, SwitchOffAdvice, TemperatureAdvice } from '@/api/calls/energy'
import type { ScheduleConflict, ScheduleForm } from '@/api/calls/schedules'
import { countNameLength } from '@/utils/names'
import { addDays, sameDay } from '@/utils/days'

/** The right that somebody needs to carry out a suggestion. */
export const rightTo = { off: 'planSwitchOff', temp: 'lockTemperatures' } as const

/** Some units with what would save energy: a time to switch them off, or the last temperature to heat or cool to. */
export interface Suggestion {
  readonly key: string
  readonly kind: 'off' | 'heat' | 'cool'
  /** its id in the cloud, which is stored with the schedule that carries it out */
  readonly id?: string
  units: readonly SavingUnit[]
  /** also those that somebody has taken out */
  readonly all: readonly SavingUnit[]
  /** "22:30", or the temperature */
  at: string
  /** kWh a year */
  saving: number
  ticked: boolean
  /** schedules that command the same units at the same time */
  conflicts: readonly ScheduleConflict[]
  /** has been carried out */
  done: boolean
}

type Advice = Pick<Suggestion, 'id' | 'units' | 'at' | 'saving'>
const rowsOf = (kind: Suggestion['kind'], list: readonly Advice[]) =>
  list.map((one, i): Suggestion => ({
    key: `${kind}-${one.at}-${i}`,
    kind,
    ...one,
    all: one.units,
    ticked: true,
    conflicts: [],
    done: false,
  }))

export const fromTimes = (list: readonly SwitchOffAdvice[]) =>
  rowsOf(
    'off',
    list.map(({ id, offIndoorList: units, offTime, offSave: saving }) => ({
      id,
      units,
      at: offTime.slice(0, 5),
      saving,
    })),
  )

export const fromTemperatures = ({ heatList, coldList }: Partial<TemperatureAdvice>) => [
  ...rowsOf(
    'heat',
    (heatList ?? []).map(({ heatIndoorList: units, heatTemp, heatSave: saving }) => ({
      units,
      at: String(heatTemp),
      saving,
    })),
  ),
  ...rowsOf(
    'cool',
    (coldList ?? []).map(({ coldIndoorList: units, coldTemp, coldSave: saving }) => ({
      units,
      at: String(coldTemp),
      saving,
    })),
  ),
]

/** Loads the suggestions against a kind of waste. */
export const suggestions = async (mode: keyof typeof rightTo, ask: Parameters<typeof api.getDeviceForTurnOff>[0]) =>
  mode === 'off'
    ? fromTimes((await api.getDeviceForTurnOff(ask)).data ?? [])
    : fromTemperatures((await api.getDeviceForTempSetting(ask)).data ?? {})

/** The time follows the name, and both have to fit into the name of a schedule. */
const LONGEST = 30 - '22:30'.length
export const fitsName = (name: string) => !!name.trim() && countNameLength(name) <= LONGEST

const EVERY_DAY = '? * 1,2,3,4,5,6,7'

/** The last day of a schedule that runs for so many years. */
export const lastDay = (today: string, years: number) => addDays(sameDay(today, years, 'year'), -1)

/** A schedule that switches the units of a suggestion off every day, from today on for some years. */
export function switchOffSchedule(
  { id, at, units }: Suggestion,
  { name, years, projectId, today }: { name: string; years: number; projectId: string; today: string },
): ScheduleForm {
  const [hour, minute] = at.split(':')
  return {
    deviceType: 'indoor',
    projectId,
    name: name + at,
    startDate: today,
    endDate: lastDay(today, years),
    excludeDate: '',
    scheduleRule: `0 0 0 ${EVERY_DAY}`,
    repeatMode: 1,
    scheduleType: 'NORMAL',
    status: 'ENABLE',
    holidaySchedule: false,
    ignoreHoliday: false,
    isAll: 0,
    alwaysEnable: false,
    taskInstructList: [
      {
        deviceNids: units.map(({ nid }) => nid),
        deviceSns: units.map(({ sn }) => sn),
        orderName: `${at} | 关机`, // stored in one language, whoever saves it
        propertyList: [{ name: 'onOff', value: '0' }],
        runMode: 'TIMING',
        runTime: at,
        scheduleRule: `0 ${Number(minute)} ${hour} ${EVERY_DAY}`,
      },
    ],
    forgetSmartSchId: id,
  }
}

/** Locks the temperature beyond which the units of a suggestion shall not heat or cool. */
export const temperatureLock = ({ kind, at }: Suggestion): ControlItem[] =>
  kind === 'heat'
    ? [
        { name: 'isLockHeatingTempUpper', value: '1' },
        { name: 'lockHeatingTempUpperLimit', value: Number(at) },
      ]
    : [
        { name: 'isLockCoolingTempLower', value: '1' },
        { name: 'lockCoolingTempLowerLimit', value: Number(at) },
      ]
