import type { FanCoilDetail } from '@/api/calls/fanCoil'
import { api } from '@/api/client'
import type { Box, CommandSpec } from '@/features/control/editor'
import { speedLook } from '@/features/control/speeds'
import { t } from '@/locale'
import { session } from '@/store/session'
import { commands as indoor, offeredIn } from '../zef/commands'

const scenes = { single: 'single', batch: 'ac_fcu_batch', quick: 'ac_fcu_batch', schedule: 'ac_fcu_schedule' } as const

const limits: Partial<Record<string, Box['title']>> = {
  isLockCoolingTempLower: 'components.fcuCommand.index.温度下限锁定',
  isLockHeatingTempUpper: 'components.fcuCommand.index.温度上限锁定',
}

/** What fan-coils can be told: as indoor units, but for the fan, whose speeds are fewer and are locked at once. */
export const commands: CommandSpec<FanCoilDetail> = {
  ...indoor,
  async load({ nid, scene }) {
    const { id = '', code } = session.project.value ?? {}
    const ask = { projectId: id, projectCode: code, scene: scenes[scene], nid }
    return offeredIn(scene, (await api.getListDeviceActionFCU(ask)).data ?? [])
  },
  boxes: {
    normal: [
      { name: 'onOff', title: 'page.zef.control.onOffTitle', look: 'power' },
      { name: 'runMode', title: 'page.command.runModeTitle', look: 'options' },
      { name: 'tempSetting', title: 'page.shortcuts.makeTemp', look: 'figure', unit: '℃' },
      { name: 'fanSpeedSetting', title: 'page.schedule.instruct.windSpeedSetting', look: 'options' },
      { name: 'sterilizationSetting', title: 'page.control.sterilizationSetting', look: 'options', columns: 2 },
    ],
    lock: indoor.boxes.lock
      .filter(({ name }) => name !== 'lockFan7Speed')
      .map((box) => ({ ...box, title: limits[box.inside?.box ?? box.name] ?? box.title })),
    eco: [],
  },
  defaults: {
    ...indoor.defaults,
    fanSpeedSetting: '1',
  },
  option(name, value, label, unit) {
    if (name === 'fanSpeedSetting' || name === 'lockFanSpeed')
      return { value, label: label.replace('锁定', ''), ...speedLook(value) }
    return indoor.option(name, value, label, unit)
  },
  note: (name, units, values) =>
    name === 'tempSetting' && units.length === 1 && units[0]!.antiFreezeState
      ? t('components.fcuCommand.baseBox.防冻状态status', {
          status: t(units[0]!.antiFreezeState === '1' ? 'page.group.yes' : 'page.group.no'),
        })
      : indoor.note!(name, units, values),
  may: (name, scene) => name === 'lockFanSpeed' || indoor.may!(name, scene),
  barred: (values, scene) =>
    indoor.barred!(values, scene).map((name) => (name === 'fan7SpeedSetting' ? 'fanSpeedSetting' : name)),
}
