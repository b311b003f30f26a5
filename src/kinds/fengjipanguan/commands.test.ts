/*
 * Loads the command editor with a faked list of two on/off commands and checks which sterilization
 * values each scene offers.
 */
import { expect, test, vi } from 'vitest'
import { useCommandEditor } from '@/features/control/editor'
import { commands } from './commands'

const words = (...values: string[]) => values.map((val) => ({ val, desc: { en: val } }))
vi.mock('@/api/client', async (original) => ({
  ...(await original<object>()),
  api: {
    getListDeviceActionFCU: async () => ({
      data: [
        { name: 'onOff', propertyEnums: words('0', '1') },
        { name: 'sterilizationSetting', propertyEnums: words('0', '1') },
      ],
    }),
  },
}))

test.each([
  ['schedule', ['1']],
  ['batch', ['0', '1']],
] as const)('sterilization in a %s can be set to %j: schedules cannot store "off"', async (scene, values) => {
  const editor = useCommandEditor(commands, { scene, units: [] })
  await editor.load()
  expect(editor.optionsOf('sterilizationSetting').map(({ value }) => value)).toEqual(values)
  // A batch offers '0' first, so getting '1' here shows that switching the row on does not simply
  // take the first option. A schedule has only '1' to take.
  editor.setOn('sterilizationSetting', true)
  expect(editor.values.sterilizationSetting).toBe('1')
})
