/*
 * Feeds `weatherLine` texts as the weather service might send them, including some without a
 * forecast, and compares the whole line.
 */
import { beforeAll, expect, it } from 'vitest'
import { allTexts } from '@/locale'
import { weatherLine } from './weather'

beforeAll(allTexts)

const told = (day: object, location: object = { city: '北港', cityEn: 'Nordhafen' }) =>
  JSON.stringify({ data: { location, days: [day] } })
// Zero is a real figure and gives "0.0", whereas a missing one gives "-". The text "null" is valid
// JSON but holds no forecast, so it ends as empty as "<html>" does.
it.each([
  [told({ nightLowTemperature: 2, dayHighTemperature: '7' }), 'Nordhafen · 2.0 – 7.0°C'],
  [told({ nightLowTemperature: 0, dayHighTemperature: 3 }), 'Nordhafen · 0.0 – 3.0°C'],
  [told({ dayHighTemperature: 3 }, { name: 'Harbour' }), 'Harbour · - – 3.0°C'],
  ['<html>', ''],
  ['null', ''],
])('reads the weather %s', (text, line) => expect(weatherLine(text)).toBe(line))
