import { api } from '@/api/client'
import type { CommandSpec } from '@/features/control/editor'
import { speedLook } from '@/features/control/speeds'
import { FAN, modes } from './unit'

/** What the air conditioner of a car can be told. The rest that a lift lists, such as its measured values, is no command. */
const boxes: CommandSpec<{ nid: string }>['boxes']['normal'] = [
  { name: 'acStatus', title: 'page.zef.control.onOffTitle', look: 'power' },
  { name: 'acMode', title: 'page.command.runModeTitle', look: 'options' },
  { name: 'acTempSetting', title: 'page.shortcuts.makeTemp', look: 'figure', unit: '℃' },
  { name: 'acFanSpeedSetting', title: 'page.schedule.instruct.windSpeedSetting', look: 'options' },
  { name: 'acSterilizationSetting', title: 'page.control.sterilizationSetting', look: 'options', columns: 2 },
]

export const commands: CommandSpec<{ nid: string; controllable?: boolean }> = {
  async load({ nid, scene }) {
    const { data } = await (nid ? api.getListDeviceAction({ nid }) : api.getListDeviceActionByScene({ scene }))
    return (data ?? []).filter(({ name }) => boxes.some((box) => box.name === name))
  },
  sectionOf: () => 'normal',
  boxes: { normal: boxes, lock: [], eco: [] },
  defaults: {
    acStatus: '1',
    acMode: FAN,
    acTempSetting: '26',
    acFanSpeedSetting: '2',
    acSterilizationSetting: '0',
  },
  power: 'acStatus',
  option(name, value, label) {
    if (name === 'acFanSpeedSetting') return { value, label, ...speedLook(value) }
    const glyph = {
      acStatus: `batch-onOff${value}`,
      acMode: modes[value]?.tile,
    }[name]
    return { value, label, glyph }
  },
  barred: ({ acMode }) => (acMode === FAN ? ['acTempSetting'] : []),
}
