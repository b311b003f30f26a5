/*
 * Tells the shared command editor what can be set on the air conditioner in a lift's car. `rows`
 * describes the settings, and `commands` joins them with the call that reads their present values,
 * the row that switches the power and the rows that a chosen mode rules out.
 */
import { api } from '@/api/client'
import { named, nothing, signOf, speed } from '@/features/control/rows'
import type { CommandSpec, Commands } from '@/features/control/spec'
import { FAN, modes } from './unit'

const modeSign = (value: string) => ({ glyph: modes[value]?.tile })

/** The commands for the air conditioner in a car. No chips: lifts have no schedules, which would show them. */
const rows: Commands = {
  acStatus: {
    section: 'normal',
    title: 'page.lift.air',
    look: 'power',
    usual: '1',
    sign: signOf('batch-onOff'),
    chip: nothing,
    log: named,
  },
  acMode: {
    section: 'normal',
    title: 'page.command.runModeTitle',
    look: 'options',
    usual: FAN,
    sign: modeSign,
    chip: nothing,
    log: named,
  },
  acTempSetting: {
    section: 'normal',
    title: 'page.shortcuts.makeTemp',
    look: 'figure',
    mode: 'acMode',
    unit: '℃',
    usual: '26',
    chip: nothing,
    log: named,
  },
  acFanSpeedSetting: {
    section: 'normal',
    title: 'page.schedule.instruct.windSpeedSetting',
    look: 'options',
    usual: '2',
    sign: speed.sign,
    chip: nothing,
    log: named,
  },
  acSterilizationSetting: {
    section: 'normal',
    title: 'page.control.sterilizationSetting',
    look: 'options',
    usual: '0',
    columns: 2,
    sign: nothing,
    chip: nothing,
    log: named,
  },
}

export const commands: CommandSpec<{ nid: string; controllable?: boolean }> = {
  async load({ nid, scene }) {
    // An empty `nid` means that no single car is meant, so the actions are asked for by scene
    // instead.
    const { data } = await (nid ? api.getListDeviceAction({ nid }) : api.getListDeviceActionByScene({ scene }))
    return data ?? []
  },
  commands: rows,
  power: 'acStatus',
  // With `acMode` at '7' the temperature row is barred, so a 22 set before is no longer sent; in
  // other modes nothing is barred.
  barred: ({ acMode }) => (acMode === FAN ? ['acTempSetting'] : []),
}
