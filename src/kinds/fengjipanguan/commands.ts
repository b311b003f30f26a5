/*
 * Derives the command spec of fan-coils from the one in `../zef/commands`, with its own loading,
 * rows, note and barred names. The last two still call the zef functions for what is not special
 * here, so their answers must fit the names in `rows`.
 */
import type { FanCoilDetail } from '@/api/calls/fanCoil'
import { api } from '@/api/client'
import { chipIn, speed } from '@/features/control/rows'
import type { CommandSpec, Commands } from '@/features/control/spec'
import { t, type TextKey } from '@/locale'
import { session } from '@/store/session'
import { commands as indoor } from '../zef/commands'
import { rows as rooms } from '../zef/rows'

/**
 * Spread after the zef row, so it replaces the title and leaves the rest. The lock and its limit
 * share one title.
 */
const lowest = { title: 'components.fcuCommand.index.温度下限锁定' } as const
const highest = { title: 'components.fcuCommand.index.温度上限锁定' } as const

/**
 * Keyed by the value of the fan command. 4 to 7 have no text here.
 */
const SPEEDS: Readonly<Record<string, TextKey>> = {
  1: 'page.device.detail.lowSpeed',
  2: 'page.device.detail.middleSpeed',
  3: 'page.device.detail.highSpeed',
  8: 'page.task.detail.speedAuto',
}

/** As for indoor units, except for the fan: it has fewer speeds, and `lockFanSpeed` itself holds the locked one. */
const rows: Commands<FanCoilDetail> = {
  onOff: rooms.onOff,
  runMode: rooms.runMode,
  tempSetting: rooms.tempSetting,
  fanSpeedSetting: { ...rooms.fan7SpeedSetting, spare: '', chip: chipIn(SPEEDS, speed.glyph) },
  sterilizationSetting: rooms.sterilizationSetting,
  lockOn: rooms.lockOn,
  lockOff: rooms.lockOff,
  lockMode: rooms.lockMode,
  isLockCoolingTempLower: { ...rooms.isLockCoolingTempLower, ...lowest },
  lockCoolingTempLowerLimit: { ...rooms.lockCoolingTempLowerLimit, ...lowest },
  isLockHeatingTempUpper: { ...rooms.isLockHeatingTempUpper, ...highest },
  lockHeatingTempUpperLimit: { ...rooms.lockHeatingTempUpperLimit, ...highest },
  lockFanSpeed: { ...rooms.lockFanSpeed, needs: undefined, spare: '锁定', sign: speed.sign },
  lockRemoteController: rooms.lockRemoteController,
  lockLineController: rooms.lockLineController,
  hrv_lockMode: rooms.hrv_lockMode,
}

/** The commands of fan-coils, and how they depend on each other. */
export const commands: CommandSpec<FanCoilDetail> = {
  ...indoor,
  // 'single' is asked for as it is, 'schedule' as 'ac_fcu_schedule' and any other scene as
  // 'ac_fcu_batch'. An answer without data becomes an empty list.
  async load({ nid, scene }) {
    const { id = '', code } = session.project.value ?? {}
    const many = scene === 'schedule' ? 'ac_fcu_schedule' : 'ac_fcu_batch'
    const ask = { projectId: id, projectCode: code, scene: scene === 'single' ? scene : many, nid } as const
    return (await api.getListDeviceActionFCU(ask)).data ?? []
  },
  commands: rows,
  // The state of frost protection is told only for exactly one unit that reports it: '1' reads as
  // yes, another text such as '0' as no. Otherwise the zef note applies.
  note: (name, units, values) =>
    name === 'tempSetting' && units.length === 1 && units[0]!.antiFreezeState
      ? t('components.fcuCommand.baseBox.防冻状态status', {
          status: t(units[0]!.antiFreezeState === '1' ? 'page.group.yes' : 'page.group.no'),
        })
      : indoor.note!(name, units, values),
  // The zef spec bars the fan as `fan7SpeedSetting`, a name that `rows` lacks. Without the new
  // name the bar would miss the fan row.
  barred: (values, scene, units) =>
    indoor.barred!(values, scene, units).map((name) => (name === 'fan7SpeedSetting' ? 'fanSpeedSetting' : name)),
}
