import type { IndoorUnitDetail } from '@/api/calls/devices'
import type { AirUnits } from '@/features/airUnits/airUnits'
import { heldByLock, isSwitchable } from '@/features/airUnits/unit'
import { nothing } from '@/features/control/rows'
import type { CommandSpec } from '@/features/control/spec'
import { commands } from './commands'
import { units } from './devices'
import { rows } from './rows'

/** Indoor units as the older pages show them: the same lists, with pages of their own behind them. */
export const olderUnits: AirUnits = {
  ...units,
  worded: true,
  pages: {
    ...units.pages,
    search: 'pages/device/history/index',
    choose: 'pages/remote-control/index',
    command: 'pages/remote-control/batchControl/index',
  },
  usage: { ...units.usage, order: 'DEVICE' },
  /** here faulty units cannot be chosen, unless they still run on standby (`backupLeftTime`) */
  selectable: (unit) => isSwitchable(unit) && (unit.status !== '2' || !!unit.backupLeftTime),
  held: heldByLock,
  pageOf: (unit) => (unit.isSlaveSystemDxIndoor ? units.pageOf(unit) : 'pages/remote-control/control/index'),
}

/** An older series of units: it takes whole degrees only, and only the cloud can check its locks, not `lockRefusal`. */
export const takesWholeDegrees = ({ deviceModel }: IndoorUnitDetail) => deviceModel?.name === 'series4'

/** The commands of the page with the dial: saving energy stands beside the modes, and faulty units take none. */
export const dialCommands: CommandSpec<IndoorUnitDetail> = {
  ...commands,
  commands: { ...rows, isEconomicRunning: { ...rows.isEconomicRunning, section: 'normal', chip: nothing } },
  async load(where) {
    const items = await commands.load(where)
    const fresh = where.units[0]?.indoorType === '13'
    return fresh ? items.map((item) => ({ ...item, name: item.name.replace(/^(run|lock)Mode$/, 'hrv_$1Mode') })) : items
  },
  along(name, value, items) {
    // dry air and the automatic mode choose the speed of the fan themselves
    const speeds = name === 'runMode' && (value === '6' || value === '7') ? items.fan7SpeedSetting?.propertyEnums : []
    if (speeds?.length) return { fan7SpeedSetting: speeds.find(({ key }) => key === 'auto')?.val ?? '1' }
    return commands.along!(name, value, items)
  },
  barred(values, scene, units) {
    const barred = commands.barred!(values, scene, units)
    const [unit] = units // the dial commands one alone
    if (unit?.status !== '2') return barred
    // on standby it still runs and takes commands, but no locks
    const held = Object.keys(values).filter((name) =>
      unit.backupLeftTime ? commands.commands[name]?.section === 'lock' : unit.errorCode?.value !== 'E0',
    )
    return [...barred, ...held]
  },
}
