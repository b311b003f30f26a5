import { expect, it, vi } from 'vitest'
import type { HeatPumpUnit } from '@/api/calls/heatPump'
import { commands, onOff } from './commands'

const { list } = vi.hoisted(() => ({
  list: [
    { name: 'onOff', value: '1' },
    { name: 'modeSetting', value: '2' }, // the first that there is
    { name: 'tempSetting', value: '5' },
    { name: 'waterLevelSetting', value: '3' },
    { name: 'heatingTempLowerLimit', value: '25' },
    { name: 'coolingTempLowerLimit', value: '7' },
  ],
}))
vi.mock('@/api/client', () => ({ api: { postBatchDeviceAction: async () => ({ data: list }) } }))

const unit = (part: Partial<HeatPumpUnit>) =>
  ({ onOff: '1', status: 1, masterType: 'heatingUnit', ...part }) as HeatPumpUnit

it.each<[what: string, units: Partial<HeatPumpUnit>[], mode: string, temperature: string | number]>([
  [
    'that are alike',
    [
      { modeSetting: '3', tempSetting: 45 },
      { modeSetting: '3', tempSetting: 45 },
    ],
    '3',
    '45',
  ],
  [
    'at two temperatures',
    [
      { modeSetting: '2', tempSetting: 9 },
      { modeSetting: '2', tempSetting: 8 },
    ],
    '2',
    'unset',
  ],
  [
    'in two modes',
    [
      { modeSetting: '2', tempSetting: 9 },
      { modeSetting: '3', tempSetting: 9 },
    ],
    'unset',
    'unset',
  ],
  ['of a schedule', [], '2', 7],
])('a command to units %s shows what they have in common', async (_, units, mode, temperature) => {
  const items = await commands.heatingUnit.load({ scene: 'batch', units: units.map(unit) })
  expect(items.slice(0, 3).map(({ name, value }) => [name, value])).toEqual([
    ['onOff', '1'],
    ['modeSetting', mode],
    ['tempSetting', temperature],
  ])
})

it('leaves the water level of many units alone until somebody sets it', async () => {
  const load = async (units: HeatPumpUnit[]) =>
    (await commands.heatingWaterUnit.load({ scene: 'batch', units })).find(({ name }) => name === 'waterLevelSetting')
  expect((await load([unit({ modeSetting: '4' })]))?.value).toBe('unset')
  expect((await load([]))?.value, 'a schedule says everything').toBe('3')
})

it('a tap wakes what stands by', () => {
  expect(onOff.isOn(unit({ status: 3, onOff: '0', standby: true, runMode: '3' }))).toBe(false)
})
