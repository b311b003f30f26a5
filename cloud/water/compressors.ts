/*
 * Works out what the gauges of an air compressor show at a given moment, as the panel of the
 * chillers does for theirs. `read` derives flow, power and temperatures from the load, the weather
 * and the wear in the `State`. That wear has the names of a chiller's parts: `condenser` acts here
 * on the cooler, `evaporator` on the dryer and `compressor` on the oil separator.
 */
import { airCompressor } from '../building/airCompressor'
import type { Labelled } from '../model/machines'
import { drift, HOUR } from './course'
import { TRIAL, wasted } from './chillers'
import { gauges, lamps, litLamps, type Panel } from './gauges'

/**
 * Not the codes of the chillers: off is '6' here, and running with an alarm has no code of its
 * own.
 */
const RUNNING: Labelled = [
  ['1', 'Running', '运行'],
  ['4', 'Fault', '故障'],
  ['6', 'Off', '关机'],
]
const LOADED: Labelled = [
  ['0', 'Idling', '空载'],
  ['1', 'Loaded', '加载'],
]

/**
 * The names in `up`, `down` and `efficiency` refer to gauges of this list, and `read` answers
 * under the same names.
 */
export const compressors: Panel = {
  gauges: [
    ...gauges([
      ['running_status', '运行状态', '', 'unit', { en: 'Running state', labels: RUNNING }],
      ['load_status', '加载状态', '', 'unit', { labels: LOADED }],
      ['unit_load', '负荷率', '%', 'unit compressor', { digits: 0 }],
      ['unit_power', '机组功率', 'kW', 'unit'],
      ['running_hours', '运行时间', 'h', 'unit', { digits: 0 }],
      ['load_hours', '加载时间', 'h', 'unit', { digits: 0 }],
      ['discharge_pressure', '排气压力', 'MPa', 'air', { digits: 2 }],
      ['air_flow', '排气量', 'm³/min', 'air'],
      ['discharge_temp', '排气温度', '℃', 'air compressor', { en: 'Discharge temp.' }],
      ['dew_point', '压力露点', '℃', 'air'],
      ['outdoor_temp', '环境温度', '℃', 'air', { en: 'Outdoor temp.' }],
      ['oil_temp', '油温', '℃', 'compressor', { en: 'Oil temp.' }],
      ['separator_pressure_diff', '油分压差', 'kPa', 'compressor', { digits: 0 }],
      ['motor_current', '主机电流', 'A', 'compressor', { digits: 0 }],
      ['specific_power', '比功率', 'kW/(m³/min)', 'compressor', { en: 'Specific power', digits: 2 }],
    ]),
    ...lamps(airCompressor),
  ],
  up: ['running_status', 'load_status', 'discharge_pressure', 'discharge_temp'],
  down: ['unit_load', 'unit_power', 'air_flow', 'oil_temp', 'motor_current', 'running_hours'],
  efficiency: 'specific_power',
  parts: [
    ['Cooler', '冷却器'],
    ['Dryer', '干燥机'],
  ],
  read(machine, state) {
    const { time, running, fault, load, outside, worn, onDays } = state
    const { type, nid } = machine
    /** an alarm that does not stop the machine shows in the values that it is about */
    const alarm = running ? fault?.code : undefined
    // Flow follows the load, but power keeps a fixed share, so a low load looks inefficient. A
    // clean machine that takes 75 kW and gives 13 m³/min needs 48.75 kW for 6.5 at half load, a
    // specific power of 7.5. At full load it is about 5.8.
    const flow = type.gives * load
    // an idling machine still takes a third of its power
    const power = running ? type.takes * (0.3 + 0.7 * load) * (1 + wasted(worn)) : 0
    // A dirty cooler warms the discharged air by up to 12 degrees at a wear of 1, and the oil by
    // half of that.
    const heat = 12 * worn.condenser
    // 100 days give 48 + 1500 = 1548 hours, of which 72 %, about 1115, count as loaded.
    const hours = TRIAL + onDays * 15
    // `load_status` is left out at rest, and a load of exactly 0.25 still counts as idling. K04
    // lifts the dew point by 11 degrees and K03 the separator's pressure by 60 kPa, both on top of
    // the wear. At rest, air and oil follow the weather: 25 degrees when it is 20 outside.
    return {
      running_status: running ? '1' : fault?.level === '1' ? '4' : '6',
      ...(running && { load_status: load > 0.25 ? '1' : '0' }),
      unit_load: load * 100,
      unit_power: power,
      running_hours: hours,
      load_hours: hours * 0.72,
      discharge_pressure: running ? 0.68 + 0.08 * drift(time, HOUR, nid, 'air') : 0,
      air_flow: flow,
      discharge_temp: running ? 68 + 14 * load + heat : 15 + outside / 2,
      dew_point: running ? 3 + 5 * worn.evaporator + (alarm === 'K04' ? 11 : 0) : 10,
      outdoor_temp: outside,
      oil_temp: running ? 60 + 12 * load + heat / 2 : 15 + outside / 2,
      separator_pressure_diff: running ? 20 + 70 * worn.compressor + (alarm === 'K03' ? 60 : 0) : 0,
      motor_current: power * 1.8,
      specific_power: running ? power / flow : 0,
      ...litLamps(machine, state),
    }
  },
}
