/*
 * Checks what is read from the record of a lift and what is sent to its air conditioner. The first
 * two tests call the functions of `unit` directly. The last one runs the shared command editor
 * with the commands for lifts, and only the call to the cloud is replaced.
 */
import { expect, test, vi } from 'vitest'
import type { Lift } from '@/api/calls/lift'
import { api } from '@/api/client'
import { useCommandEditor } from '@/features/control/editor'
import { commands } from './commands'
import { isSelectable, temperatures, whereabouts } from './unit'

vi.mock('@/api/client', () => ({ api: { getListDeviceAction: vi.fn() } }))

/**
 * A connected air conditioner that is on and cools; each case overrides just the fields it is
 * about.
 */
const lift = (part: Partial<Lift>): Lift => ({
  nid: 'n',
  outCode: 'L',
  status: 'normal',
  acConnected: true,
  acStatus: '1',
  acMode: '3',
  acTempSetting: '24',
  acCurTemp: '26.04',
  ...part,
})

// '26.04' is shown with one decimal as '26.0', while 120 is not below 100 and turns into '--'. A
// lift in maintenance keeps its figures and can be chosen; an offline one has no inside
// temperature at all, hence undefined.
test.each<[string, Partial<Lift>, set: string, inside: string | undefined, selectable: boolean]>([
  ['cools', {}, '24.0', '26.0', true],
  ['only moves the air', { acMode: '7' }, '--', '26.0', true],
  ['is off', { acStatus: '0' }, '--', '26.0', true],
  ['has a broken sensor', { acCurTemp: 120 }, '24.0', '--', true],
  ['is serviced', { status: 'maintenance' }, '24.0', '26.0', true],
  ['is faulty', { status: 'fault' }, '--', '26.0', false],
  ['is silent', { status: 'offline' }, '--', undefined, false],
  ['has no air conditioner', { acConnected: false }, '24.0', '26.0', false],
])('a lift that %s', (_name, part, set, inside, selectable) => {
  expect(temperatures(lift(part))).toEqual({ set, inside })
  expect(isSelectable(lift(part))).toBe(selectable)
})

test('what is heard of a lift wins over what the list said; a silent one does not move', () => {
  const old = lift({ curFloor: '3', openCmd: 1 })
  const move = { outCode: 'L', direction: 'up', curFloor: '5', openCmd: 2 }
  expect(whereabouts(old, move)).toMatchObject({ floor: '5', door: 'page.lift.status.off', way: { word: 'up' } })
  // The record fills in field by field: this move brings no floor and no door, so '3' and the open
  // door come from `old`.
  expect(whereabouts(old, { outCode: 'L', direction: 'up' })).toMatchObject({ floor: '3', door: 'page.lift.status.on' })
  expect(whereabouts(lift({ status: 'offline' }), move).way).toBeUndefined()
})

test('a car is never sent what it only measures, nor a temperature for its fan, nor anything beside "off"', async () => {
  const enums = (...values: string[]) => values.map((val) => ({ val, desc: { en: val } }))
  vi.mocked(api.getListDeviceAction).mockResolvedValue({
    data: [
      { name: 'acStatus', value: '1', propertyEnums: enums('0', '1') },
      { name: 'acMode', value: '3', propertyEnums: enums('3', '1', '7') },
      { name: 'acTempSetting', value: '24', limit: { min: 16, max: 30 } },
      { name: 'acCurTemp', value: '27' },
    ],
  })
  // `acCurTemp` is in the answer but has no row in `commands`, so it must not turn up in the
  // output.
  const editor = useCommandEditor(commands, { scene: 'single', units: [{ nid: 'n', controllable: true }] })
  await editor.load()
  const sent = () => editor.output('normal').map(({ name, value }) => `${name} ${value}`)
  editor.set('acTempSetting', '22')
  expect(sent()).toEqual(['acTempSetting 22'])
  editor.set('acMode', '7')
  // Mode '7' bars the temperature, so the 22 set a moment ago disappears from what is sent.
  expect(sent()).toEqual(['acMode 7'])
  editor.set('acStatus', '0')
  // Switching off leaves the power as the one command, although a mode was chosen before.
  expect(sent()).toEqual(['acStatus 0'])
})
