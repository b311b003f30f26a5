/*
 * Works out what the gauges of a chiller show at a given moment. `chillers` describes the gauges
 * and their places on the panel, and its `read` turns a machine and its `State` into one value per
 * gauge. The values hang together: load, weather and wear give the water temperatures, these give
 * the refrigerant's temperatures, and those give the pressures. The compressors share `TRIAL` and
 * `wasted`, and the remote control asks `runningStatus` whether a fault stopped the chiller.
 */
import { chiller, MODES, type Machine } from '../building/chiller'
import type { Labelled } from '../model/machines'
import { chance } from '../core/clock'
import { dayNumber, drift, HOUR, weekOf, zoneOf, type Phase, type State, type Worn } from './course'
import { gauges, lamps, litLamps, type Panel } from './gauges'

/**
 * These codes have to match what `runningStatus` returns, or a state loses its label.
 */
const RUNNING: Labelled = [
  ['0', 'Off', '关机'],
  ['1', 'Running', '运行'],
  ['4', 'Stopped by a fault', '故障停机'],
  ['5', 'Running with an alarm', '报警运行'],
]

/** hours that every machine ran before it was handed over */
export const TRIAL = 48

/** In some weeks the valve of the chilled water sticks, and the water is never as cold as it should be. */
export const valveSticks = ({ nid, family }: Machine, week: number) =>
  family === chiller && chance(nid, week, 'valve') < 0.05

/** The share of its power that a machine wastes, dirty as it is. */
export const wasted = ({ condenser, evaporator, compressor }: Worn) =>
  0.16 * condenser ** 2 + 0.1 * evaporator ** 2 + 0.08 * compressor ** 2

/**
 * A machine at rest shows '4' only for a fault of level '1'. With a fault of another level it
 * counts as simply off.
 */
export const runningStatus = ({ running, fault }: State) =>
  running ? (fault ? '5' : '1') : fault?.level === '1' ? '4' : '0'

/**
 * A gauge is found by its name: `up`, `down` and `efficiency` pick from the list by it, and `read`
 * returns its values under the same names. Rename one in all of these places.
 */
export const chillers: Panel = {
  gauges: [
    ...gauges([
      ['running_status', '运行状态', '', 'unit', { en: 'Running state', labels: RUNNING }],
      ['control_mode', '控制模式', '', 'unit', { labels: MODES }],
      ['running_mode', '运行模式', '', 'unit', { en: 'Operation mode', labels: [['1', 'Cooling', '制冷']] }],
      ['target_temp', '目标温度', '℃', 'unit water', { en: 'Target temp.' }],
      ['unit_load', '机组负荷', '%', 'unit compressor', { digits: 0 }],
      ['unit_power', '机组功率', 'kW', 'unit'],
      ['cooling_capacity', '制冷量', 'kW', 'unit', { digits: 0 }],
      ['unit_cop', '机组能效', '', 'unit', { en: 'COP', digits: 2 }],
      ['running_hours', '累计运行时间', 'h', 'unit', { digits: 0 }],
      ['curr_temp', '冷冻水出水温度', '℃', 'water evaporator', { en: 'Chilled water out' }],
      ['return_temp', '冷冻水回水温度', '℃', 'water evaporator', { en: 'Chilled water return' }],
      ['cond_lwt', '冷却水出水温度', '℃', 'water condenser', { en: 'Cooling water out' }],
      ['cond_ewt', '冷却水进水温度', '℃', 'water condenser', { en: 'Cooling water in' }],
      ['outdoor_temp', '室外温度', '℃', 'water', { en: 'Outdoor temp.' }],
      ['sat_evap_temp', '蒸发饱和温度', '℃', 'evaporator', { en: 'Evaporating temp.' }],
      ['differ_evap_lwt_and_sat_evap_temp', '蒸发器端温差', '℃', 'evaporator', { en: 'Evaporator approach' }],
      ['evap_pressure', '蒸发压力', 'kPa', 'evaporator', { en: 'Evaporating pressure', digits: 0 }],
      ['sat_cond_temp', '冷凝饱和温度', '℃', 'condenser', { en: 'Condensing temp.' }],
      ['differ_cond_lwt_and_sat_cond_temp', '冷凝器端温差', '℃', 'condenser', { en: 'Condenser approach' }],
      ['cond_pressure', '冷凝压力', 'kPa', 'condenser', { en: 'Condensing pressure', digits: 0 }],
      ['discharge_temp', '排气温度', '℃', 'compressor', { en: 'Discharge temp.' }],
      ['oil_temp', '油温', '℃', 'compressor', { en: 'Oil temp.' }],
      ['oil_pressure_diff', '油压差', 'kPa', 'compressor', { digits: 0 }],
      ['motor_current', '电机电流', 'A', 'compressor', { digits: 0 }],
    ]),
    ...lamps(chiller),
  ],
  up: ['running_status', 'control_mode', 'running_mode', 'target_temp'],
  down: ['unit_load', 'curr_temp', 'return_temp', 'cond_lwt', 'unit_power', 'unit_cop'],
  efficiency: 'unit_cop',
  parts: [
    ['Condenser', '冷凝器'],
    ['Evaporator', '蒸发器'],
  ],
  // Needs at least one entry in `recent`, the oldest first, as the temperature of the water is
  // followed through them.
  read(machine, state) {
    const { time, settings, running, load, outside, recent, worn, onDays, fault } = state
    const { type, nid } = machine
    /** an alarm that does not stop the machine shows in the values that it is about */
    const alarm = running ? fault?.code : undefined
    // An air-cooled chiller has no cooling water. It gives its heat to the outside air, and the
    // two gauges of that water are left out.
    const byAir = type.code === 'airCooledChiller'
    // The exponent keeps light dirt nearly invisible: 0.25 counts as 0.125, while 1 stays 1.
    const dirt = (part: 'condenser' | 'evaporator') => worn[part] ** 1.5
    const target = Number(settings.i_target_temp)
    // The week is counted in the machine's own time zone, so a sticking valve begins and ends with
    // the local week.
    const week = weekOf(dayNumber(time, zoneOf(machine)))
    // How far the water misses its target. A sticking valve adds 2.2 degrees and a slower drift of
    // its own.
    const off =
      0.4 * drift(time, HOUR, nid, 'water') +
      (valveSticks(machine, week) ? 2.2 + drift(time, 6 * HOUR, nid, 'valve') : 0)
    // Where the water would settle if a phase went on for ever. At rest it tends to a temperature
    // set by the weather: 20 degrees when it is 30 outside.
    const goal = (phase: Phase) => (phase.running ? Number(phase.settings.i_target_temp) + off : 11 + 0.3 * outside)
    // the water follows slowly when the chiller starts, stops or gets another target
    const leaving = recent.reduce((temp, phase, i) => {
      // A phase lasts until the next one begins, the last one until now.
      const lasted = (recent[i + 1]?.at ?? time) - phase.at
      // The distance to the goal shrinks to about 37 % in half an hour. Water at 20 degrees with a
      // goal of 7 is at 7 + 13 * 0.37 = 11.8 after 30 minutes and near 8.8 after an hour.
      return goal(phase) + (temp - goal(phase)) * Math.exp(-lasted / (HOUR / 2))
    }, goal(recent[0]!))
    // The rated efficiency, bent by the load and lowered by wear. The factor for the load is 0.82
    // near zero, highest at 0.625 with about 0.98, and 0.92 at full load.
    const cop = (type.gives / type.takes) * (0.82 + 0.5 * load - 0.4 * load ** 2) * (1 - wasted(worn))
    const cooling = type.gives * load
    // With 30 degrees outside, cooling water enters at 27 and leaves at 32.2 under full load.
    const entering = byAir ? outside : 18 + 0.3 * outside
    const lwt = entering + 5.2 * load
    // 0.8 degrees for a clean condenser. Dirt adds more the higher the load: with dirt of 1, 5
    // degrees at full load and 3.75 at half.
    const pinch = running ? 0.8 + 5 * dirt('condenser') * (0.5 + load / 2) : 0
    const condensing = byAir && running ? outside + 14 + pinch : lwt + pinch
    // Missing refrigerant (C06) widens this gap. The evaporating temperature and pressure below
    // are derived from it, so they sink along with it.
    const gap = running ? 0.7 + 4.5 * dirt('evaporator') * (0.5 + load / 2) + (alarm === 'C06' ? 4.5 : 0) : 0
    const evaporating = leaving - gap
    // Rises ever faster with the temperature: 0 degrees give 193 kPa, 40 degrees about 1065.
    const pressure = (temp: number) => 293 * Math.exp(0.0345 * temp) - 100
    // Most values of a resting machine are set to 0 or to a fixed temperature, since `cop`
    // describes a running one. The broken sensor of C05 is the exception: it reads 0 whether the
    // chiller runs or not, so that fault is taken directly and not through `alarm`.
    return {
      running_status: runningStatus(state),
      control_mode: settings.control_mode,
      running_mode: '1',
      target_temp: target,
      unit_load: load * 100,
      unit_power: running ? cooling / cop : 0,
      cooling_capacity: cooling,
      unit_cop: running ? cop : 0,
      running_hours: TRIAL + onDays * 13.5,
      curr_temp: leaving,
      return_temp: fault?.code === 'C05' ? 0 : leaving + 5.5 * load,
      ...(!byAir && { cond_lwt: lwt, cond_ewt: entering }),
      outdoor_temp: outside,
      sat_evap_temp: evaporating,
      differ_evap_lwt_and_sat_evap_temp: gap,
      evap_pressure: pressure(evaporating),
      sat_cond_temp: condensing,
      differ_cond_lwt_and_sat_cond_temp: pinch,
      cond_pressure: pressure(condensing),
      discharge_temp: running ? condensing + 16 + 10 * worn.compressor + (alarm === 'C03' ? 45 : 0) : 24,
      oil_temp: running ? 46 + 8 * load : 32,
      oil_pressure_diff: running ? (210 - 60 * worn.compressor) * (alarm === 'C04' ? 0.35 : 1) : 0,
      motor_current: running ? (cooling / cop) * 1.7 : 0,
      ...litLamps(machine, state),
    }
  },
}
