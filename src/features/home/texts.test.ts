import { beforeAll, expect, it } from 'vitest'
import { switchLang } from '@/locale'
import { shortcutCommand, shortcutName } from './shortcuts'
import { weatherLine } from './weather'

beforeAll(() => switchLang('en'))

it.each([
  [
    'in the order in which it was stored',
    [
      ['onOff', 1],
      ['runMode', 2],
      ['tempSetting', 26],
      ['fan7SpeedSetting', 8],
    ],
    'ON | Cool | Temperature 26℃ | Auto',
  ],
  ['off alone', [['onOff', '0']], 'OFF'],
  ['the summary where no word is known', [['swingUpDown', 3]], 'saved words'],
] as const)('tells what a shortcut does: %s', (_, items, text) => {
  const context = JSON.stringify(items.map(([name, value]) => ({ name, value })))
  expect(shortcutCommand({ context, summary: 'saved words' })).toBe(text)
})

it('survives a shortcut whose command cannot be read', () => {
  expect(shortcutCommand({ context: '{broken', summary: 'saved words' })).toBe('saved words')
})

it('gives only the built-in shortcuts a name in the user’s language', () => {
  expect(shortcutName({ name: '设备全开', origin: 1, isAll: 1 })).toBe('All devices on')
  expect(shortcutName({ name: '设备全开', origin: 0, isAll: 0 })).toBe('设备全开')
})

const told = (day: object, location: object = { city: '北港', cityEn: 'Nordhafen' }) =>
  JSON.stringify({ data: { location, days: [day] } })
it.each([
  [told({ nightLowTemperature: 2, dayHighTemperature: '7' }), 'Nordhafen · 2.0-7.0°C'],
  [told({ nightLowTemperature: 0, dayHighTemperature: 3 }), 'Nordhafen · 0.0-3.0°C'],
  [told({ dayHighTemperature: 3 }, { name: 'Harbour' }), 'Harbour · --3.0°C'],
  ['<html>', '-- · ---°C'],
  ['null', '-- · ---°C'],
])('reads the weather %s', (text, line) => expect(weatherLine(text)).toBe(line))
