/*
 * Drives the command editor with the specs commands and dialCommands and checks what it would
 * send. Each test sets up the state of a unit in now, opens the editor on it, changes values and
 * reads the output by section. The rules under test tie commands together: locks that exclude each
 * other, modes that rule out a lock or saving energy, and fan speeds that follow another choice.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { IndoorUnitDetail } from '@/api/calls/devices'
import { useCommandEditor } from '@/features/control/editor'
import type { Scene } from '@/features/control/spec'
import { allTexts } from '@/locale'
import { session } from '@/store/session'
import { commands } from './commands'
import { dialCommands } from './older'

const words = (...values: string[]) =>
  values.map((val) => ({ val, key: val === '8' ? 'auto' : val, desc: { en: val } }))
const { now } = vi.hoisted(() => ({ now: {} as Record<string, string> }))
/**
 * Built anew at each call from now, so a test can change the unit between two loads as if somebody
 * else had operated it.
 */
const list = async () => ({
  data: [
    { name: 'onOff', value: '1', propertyEnums: words('0', '1') },
    { name: 'runMode', value: now.mode, propertyEnums: words('2', '3', '6', '7') },
    { name: 'fan7SpeedSetting', value: now.speed, propertyEnums: words('1', '3', '8') },
    { name: 'isEconomicRunning', value: '0', propertyEnums: words('0', '1') },
    { name: 'lockOn', value: now.lockOn, propertyEnums: words('0', '1') },
    { name: 'lockOff', value: now.lockOff, propertyEnums: words('0', '1') },
    { name: 'lockMode', value: '0', propertyEnums: words('0', '1', '2') },
    { name: 'lockFanSpeed', value: '0', propertyEnums: words('0', '1') },
    { name: 'lockFan7Speed', value: '1', propertyEnums: words('1', '3', '14') },
  ],
})
// The arrows look up list only when the api is called. This mock is hoisted above list, which does
// not exist yet when the factory is set up.
vi.mock('@/api/client', async (original) => ({
  ...(await original<object>()),
  api: { getListDeviceAction: () => list(), getListDeviceActionByScene: () => list() },
}))
// Tests write to the shared now, so it is put back before each one: both locks of the power off,
// speed 3, mode 2.
beforeEach(() => {
  vi.spyOn(session, 'can').mockReturnValue(true)
  Object.assign(now, { lockOn: '0', lockOff: '0', speed: '3', mode: '2' })
})

async function open(scene: Scene, spec = commands) {
  const unit = { nid: 'n1', controllable: true, isSupportEconomicRunning: 1 } as IndoorUnitDetail
  const editor = useCommandEditor(spec, { scene, units: [unit] })
  await editor.load()
  // Turns the output into an object by name, so the tests do not depend on the order of the items.
  const sent = (section: 'normal' | 'lock') =>
    Object.fromEntries(editor.output(section).map(({ name, value }) => [name, value]))
  return { editor, sent }
}

test.each(['single', 'batch', 'quick', 'schedule'] as const)(
  'the two locks of the power are never on together: %s',
  async (scene) => {
    Object.assign(now, { lockOn: '1' })
    const { editor, sent } = await open(scene)
    editor.set('lockOff', '1')
    // The unit has lockOn 1 and lockOff 0. Both now differ from that, so the single unit is sent
    // both as well.
    expect(sent('lock')).toEqual({ lockOn: '0', lockOff: '1' })
    editor.set('lockOn', '1')
    expect([editor.values.lockOn, editor.values.lockOff]).toEqual(['1', '0'])
    // the single unit has just that already
    expect(sent('lock')).toEqual(scene === 'single' ? {} : { lockOn: '1', lockOff: '0' })
    if (scene === 'single') return
    editor.setOn('lockOff', false)
    expect(editor.values.lockOff, 'the other one cannot be left as it happens to be').toBe('0')
  },
)

test('a unit is not locked in a mode that others have ended meanwhile', async () => {
  now.mode = '3'
  const { editor, sent } = await open('single')
  editor.set('lockMode', '2')
  expect(sent('lock')).toEqual({ lockMode: '2' })
  now.mode = '2'
  // The lock to 2 was accepted while the unit ran in mode 3. The reload finds mode 2, so the
  // pending lock is dropped and overtaken reports it.
  await editor.load(true)
  expect([sent('lock'), editor.overtaken.value]).toEqual([{}, true])
})

test('many units that only blow are not told to save energy, also when that was set before', async () => {
  const { editor } = await open('batch')
  editor.setOn('isEconomicRunning', true)
  expect(editor.output('eco')).toHaveLength(1)
  // The new mode both empties the section and withholds the value that was switched on before.
  editor.set('runMode', '1')
  expect([editor.sections.value.eco, editor.output('eco')]).toEqual([[], []])
})

test('a lock of the mode names the units that it turns to another one', async () => {
  await allTexts()
  const unit = (name: string, runMode: string, indoorType = '1') =>
    ({ nid: name, name, indoorType, runMode: { value: runMode } }) as IndoorUnitDetail
  // Lock 1 turns units in mode 3, lock 2 those in modes 2 and 6, and lock 0 none. The air handler
  // runs in mode 3 too, but its indoorType 26 keeps it out of the count for lock 1.
  const units = [unit('Hall', '2'), unit('Attic', '3'), unit('Drying room', '6'), unit('Air handler', '3', '26')]
  const told = (value: string) => commands.effects!([{ name: 'lockMode', value }], units).join()
  expect([told('0'), told('1')]).toEqual(['', expect.stringMatching(/^1 .*Attic$/)])
  expect(told('2')).toMatch(/^2 .*Hall, Drying room$/)
})

// Speed 3 has the same code in the lock, while the automatic speed is 8 for the fan and 14 for its
// lock.
test.each([
  ['3', '3'],
  ['8', '14'],
])('the fan of one unit is locked at the speed that it has: %s', async (speed, lockFan7Speed) => {
  Object.assign(now, { speed })
  const { editor, sent } = await open('single')
  editor.set('lockFanSpeed', '1')
  expect(sent('lock')).toEqual({ lockFanSpeed: '1', lockFan7Speed })
  // 1 is what the unit already has for lockFan7Speed, yet it is sent, because the new lock needs
  // its speed beside it.
  editor.set('lockFan7Speed', '1')
  expect(sent('lock')).toEqual({ lockFanSpeed: '1', lockFan7Speed: '1' })
})

test('on the dial, dry air and the automatic mode take the fan to automatic', async () => {
  const { editor, sent } = await open('single', dialCommands)
  editor.set('runMode', '6')
  expect([editor.disabled('fan7SpeedSetting'), sent('normal')]).toEqual([true, { runMode: '6', fan7SpeedSetting: '8' }])
  editor.set('runMode', '7')
  expect(sent('normal')).toEqual({ runMode: '7', fan7SpeedSetting: '8' })
  // Leaving the automatic modes gives the fan its own speed 3 back. That equals what the unit has,
  // so only the mode is sent.
  editor.set('runMode', '3')
  expect(sent('normal')).toEqual({ runMode: '3' })
})
