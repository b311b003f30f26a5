/*
 * Runs the command editor with the heat pump specs against a faked cloud and checks what it shows
 * and what it would send. `open` fills the shared `list` that the fake answers with, puts the
 * units in a ref and loads the editor. Tests then set values, compare `sent()` and, where needed,
 * replace `units.value` to play units that have carried out a command. Mode '2' cools and '3'
 * heats; the listed lower limits 7 and 25 are where their temperatures begin. The last test needs
 * no editor and tries the switch of lists.
 */
import { expect, it, vi } from 'vitest'
import { ref } from 'vue'
import type { HeatPumpUnit, MasterType } from '@/api/calls/heatPump'
import { useCommandEditor } from '@/features/control/editor'
import type { Scene } from '@/features/control/spec'
import { commands, onOff } from './commands'

const values = (...all: string[]) => all.map((val) => ({ val, value: val, title: val, desc: {} }))
/**
 * Hoisted, because `vi.mock` is moved above the other code and its factory refers to this array.
 */
const { list } = vi.hoisted(() => ({ list: [] as object[] }))
vi.mock('@/api/client', async (original) => ({
  ...(await original<object>()),
  api: { postBatchDeviceAction: async () => ({ data: list }) },
}))

/** what the cloud lists for the mode: some list none, others also those of water heaters */
let modes = { propertyEnums: values('1', '2', '3', '4') as object[] | undefined }

/**
 * `part` comes last, so even an explicit `undefined` replaces a default.
 */
const unit = (part: Partial<HeatPumpUnit>) =>
  ({ onOff: '1', status: 1, masterType: 'heatingUnit', controllable: true, ...part }) as HeatPumpUnit
/**
 * Reported as off, yet to be shown as on. Its mode is the usual one for heating units, so a batch
 * with a plain unit still has a common mode and can be given a temperature.
 */
const standby: Partial<HeatPumpUnit> = {
  status: 3,
  onOff: '0',
  standby: true,
  runMode: '3',
  modeSetting: '3',
  tempSetting: 40,
}

/** Opens an editor. The cloud lists the present values of a single unit, and the same fixed ones for anything else. */
async function open(scene: Scene, units: readonly Partial<HeatPumpUnit>[], type: MasterType = 'heatingUnit') {
  // A scene other than 'single' gets '1', '2' and 5 whatever its units hold, so a test would
  // notice if these were taken for the units' own values.
  const { onOff: power = '1', modeSetting = '2', tempSetting = 5 } = scene === 'single' ? units[0]! : {}
  // Changed in place, since the faked call returns this very array.
  list.splice(
    0,
    list.length,
    { name: 'onOff', value: power, propertyEnums: values('0', '1') },
    { name: 'modeSetting', value: modeSetting, ...modes },
    { name: 'tempSetting', value: tempSetting },
    { name: 'waterLevelSetting', value: '3', propertyEnums: values('1', '2', '3', '4') },
    { name: 'heatingTempLowerLimit', value: '25' },
    { name: 'coolingTempLowerLimit', value: '7' },
  )
  // A ref, so that a test can replace the units after loading and the editor follows.
  const chosen = ref(units.map(unit))
  const editor = useCommandEditor(commands[type], { scene, units: chosen })
  await editor.load()
  const sent = () => Object.fromEntries(editor.output('normal').map(({ name, value }) => [name, value]))
  return { editor, sent, units: chosen }
}

// The last case has no `modeSetting`, which counts as heating, '3'. Two modes leave the
// temperature unset even though both units are at 9.
it.each<[what: string, units: Partial<HeatPumpUnit>[], power: string, mode: string, temperature: string]>([
  ['are alike', [1, 2].map(() => ({ modeSetting: '3', tempSetting: 45 })), '1', '3', '45'],
  ['are at two temperatures', [9, 8].map((tempSetting) => ({ modeSetting: '2', tempSetting })), '1', '2', 'unset'],
  ['are in two modes', ['2', '3'].map((modeSetting) => ({ modeSetting, tempSetting: 9 })), '1', 'unset', 'unset'],
  ['are partly off', [{}, { onOff: '0', status: 3 }], 'unset', '3', 'unset'],
])('many units that %s show what they have in common, and are told nothing of it', async (_, units, ...shown) => {
  const { editor, sent } = await open('batch', units)
  const { onOff: power, modeSetting, tempSetting, waterLevelSetting } = editor.values
  expect([power, modeSetting, tempSetting, waterLevelSetting]).toEqual([...shown, 'unset'])
  // Showing common values must not count as setting them.
  expect(sent()).toEqual({})
})

// The listed temperature 5 gives way to the lower limit of the listed mode: 7 for cooling, then 25
// once heating is chosen.
it('a new command of a schedule is complete and can be set, for units of which only the names are known', async () => {
  const { editor, sent } = await open('schedule', [{ onOff: undefined, status: undefined }])
  expect(sent()).toMatchObject({ onOff: '1', modeSetting: '2', tempSetting: '7' })
  editor.set('modeSetting', '3')
  expect(sent()).toMatchObject({ modeSetting: '3', tempSetting: '25' })
})

it.each<[string, typeof modes]>([
  ['lists none', { propertyEnums: undefined }],
  ['lists more', modes],
])('heat pumps can be told to cool and to heat, also if the cloud %s', async (_, listed) => {
  // Outlives the test, as `open` reads it. The second case puts the first value back for the tests
  // that follow.
  modes = listed
  for (const scene of ['single', 'batch', 'schedule'] as const) {
    const { editor, sent } = await open(scene, [{ modeSetting: '2' }])
    // '1' and '4' are dropped when listed, and both modes are there when the cloud lists none.
    expect(editor.optionsOf('modeSetting').map(({ value }) => value)).toEqual(['2', '3'])
    editor.set('modeSetting', '3')
    expect(sent()).toMatchObject({ modeSetting: '3', tempSetting: '25' })
  }
})

// `controlEnable` 5 rules out cooling, so the listed mode '2' becomes '3', at 25.
it('units that only heat are not told to cool, and those that cannot follow are named', async () => {
  const [heats, both] = [{ controlEnable: 5 }, { controlEnable: 1 }]
  const { editor, sent } = await open('schedule', [heats])
  expect([editor.optionsOf('modeSetting').length, sent()]).toMatchObject([1, { modeSetting: '3', tempSetting: '25' }])
  expect(editor.note('modeSetting')).toBeUndefined()
  // The note needs a mixture: some units that can cool and some that cannot. Units that all lack
  // cooling just miss the option.
  expect((await open('schedule', [heats, both])).editor.note('modeSetting')).toBeTruthy()
})

it('each mode keeps the temperature that was set for it, and begins at its lowest', async () => {
  const { editor, sent } = await open('single', [{ modeSetting: '3', tempSetting: 40 }])
  editor.set('tempSetting', '42')
  editor.set('modeSetting', '2')
  expect(sent()).toEqual({ modeSetting: '2', tempSetting: '7' })
  editor.set('tempSetting', '9')
  editor.set('modeSetting', '3')
  // The mode is back to what the unit already has, so only the temperature is sent, with the 42
  // set before the change.
  expect(sent()).toEqual({ tempSetting: '42' })
  editor.set('modeSetting', '2')
  expect(sent()).toEqual({ modeSetting: '2', tempSetting: '9' })
})

it('a command to many units can be sent once more as it was, when they have carried it out', async () => {
  const { editor, sent, units } = await open('batch', [
    { modeSetting: '3', tempSetting: 45 },
    { modeSetting: '3', tempSetting: 45 },
  ])
  editor.set('modeSetting', '2')
  const told = sent()
  // The returned function is called at once, as if the command had been accepted without delay.
  editor.sending(editor.output('normal'))()
  units.value = units.value.map((one) => ({ ...one, modeSetting: '2', tempSetting: 7 }))
  // The command stays ready to be sent again although the units now match it, but no longer counts
  // as a change.
  expect([sent(), editor.changed.value.normal]).toEqual([told, false])
  editor.set('modeSetting', '3')
  // Heating begins at its lowest, 25, and not at the 45 that the units had before.
  expect(sent()).toEqual({ modeSetting: '3', tempSetting: '25' })
})

it('a water level that is added to a command begins in the middle', async () => {
  const { editor, sent } = await open('batch', [{}, {}], 'heatingWaterUnit')
  // The cloud lists level '3' and the options '1' to '4'; the editor is to begin with '2', which
  // the rows show as 50%.
  editor.setOn('waterLevelSetting', true)
  expect(sent()).toMatchObject({ waterLevelSetting: '2' })
})

it('a mode goes with its temperature, also when another one was tried while it was on its way', async () => {
  const { editor, sent, units } = await open('batch', [
    { modeSetting: '3', tempSetting: 45 },
    { modeSetting: '3', tempSetting: 40 },
  ])
  editor.set('modeSetting', '2')
  const told = sent()
  const done = editor.sending(editor.output('normal'))
  // Tried before `done` is called, so the editor holds another mode than the one on its way.
  editor.set('modeSetting', '3')
  done()
  units.value = units.value.map((one) => ({ ...one, modeSetting: '2', tempSetting: 7 }))
  editor.set('modeSetting', '3')
  editor.set('modeSetting', '2')
  // Without its temperature the second command would differ from the first, though it names the
  // same mode.
  expect([told, sent()]).toEqual([{ modeSetting: '2', tempSetting: '7' }, told])
})

// In the batch one unit is on standby and the other runs. Both are shown as on, so the switch
// looks unchanged, but "on" must still go along with the temperature.
it('every command to a unit on standby also says "on", and switching it off and on again starts it', async () => {
  for (const [scene, units] of [
    ['single', [standby]],
    ['batch', [standby, {}]],
  ] as const) {
    const { editor, sent } = await open(scene, units)
    expect([editor.values.onOff, sent()]).toEqual(['1', {}])
    editor.set('tempSetting', '30')
    expect(sent()).toEqual({ onOff: '1', tempSetting: '30' })
    await editor.load() // forgets what was set
    editor.set('onOff', '0')
    editor.set('onOff', '1')
    // The switch ends where it began, at '1', and yet "on" has to be sent, or the unit would stay
    // on standby.
    expect(sent()).toEqual({ onOff: '1' })
  }
})

it('a tap does the opposite of what the switch shows, but starts a unit on standby', () => {
  // Puts `isOn` and `waits` together: "off" only for a unit that is shown as on and does not wait
  // to be started.
  const tells = (part: object) => (onOff.isOn(unit(part)) && !onOff.waits!(unit(part)) ? 'off' : 'on')
  const off = { status: 3, onOff: '0' }
  // A unit on standby that is already starting ('3') no longer waits, so a tap turns it off. One
  // that is stopping ('2') still shows as on and is told "off" again.
  expect(
    [standby, { ...standby, onOffDesc: '3' }, off, { ...off, onOffDesc: '3' }, { onOffDesc: '2' }].map(tells),
  ).toEqual(['on', 'off', 'on', 'on', 'off'])
})
