/*
 * Checks how the stored command of a shortcut is put into words: in four short forms and as
 * details with glyphs. Each form leaves out different things, which the examples pin down.
 * Unreadable commands and the names of shortcuts are covered as well.
 */
import { beforeAll, describe, expect, it } from 'vitest'
import { commandsOf, shortcutName } from '@/features/shortcuts/shortcut'
import { allTexts } from '@/locale'
import { askedText, briefOf, orderName, summaryOf } from '@/features/shortcuts/words'
import { detailsOf } from './shortcutDetails'

beforeAll(allTexts)

/**
 * Names like these keep the order in which they are written, so each example also fixes the order
 * in which its commands were stored.
 */
const items = (values: object) => Object.entries(values).map(([name, value]) => ({ name, value: value as string }))
const cool = items({ onOff: '1', runMode: '2', tempSetting: '26', fan7SpeedSetting: '8', swingUpDown: '3' })

describe('a command in words', () => {
  it('is told in each place in its own way, in the order in which it was stored', () => {
    // Speed '8' is the automatic one. The air direction '3' is missing from all four short forms;
    // only the details tell it, as "Angle 3".
    expect(askedText(cool)).toBe('ON | Cool | Temperature 26.0℃ | Auto')
    expect(summaryOf(cool)).toBe('ON | Cool | Set temperature 26℃ | Set fan speed Auto')
    expect(orderName(cool)).toBe('ON | Cool | 26℃')
    expect(briefOf(cool)).toEqual({ text: 'Cool, Auto', temperature: '26.0℃' })
    // Six commands give five entries, because the power itself is left out.
    const details = detailsOf([...cool, ...items({ dehumiditySetting: '50' })])
    expect(details.map(({ text }) => text)).toEqual(['Cool', '26.0℃', 'Auto', 'Angle 3', '50%'])
  })

  it('says no more than "off" of units that are switched off, wherever that stands', () => {
    // The power stands last here, so the whole command has to be searched before anything is told.
    const off = items({ runMode: '2', tempSetting: '26', onOff: '0' })
    expect([summaryOf(off), orderName(off), briefOf(off)]).toEqual(['OFF', 'OFF', { text: 'OFF' }])
  })

  // Mode '1' drops the temperature and mode '6' the fan speed. Mode '4' and speed '9' have no
  // words, and `hrv_runMode` is not told here, so only "ON" remains.
  it.each([
    [{ onOff: '1', runMode: '1', tempSetting: '26', fan7SpeedSetting: '3' }, 'ON | Fan | Set fan speed 3'],
    [{ onOff: '1', runMode: '6', tempSetting: '26', fan7SpeedSetting: '3' }, 'ON | Dry | Set temperature 26℃'],
    [{ onOff: '1', runMode: '4', fan7SpeedSetting: '9', hrv_runMode: '2' }, 'ON'],
  ])('leaves out what a mode does not use and what has no word: %j', (values, text) => {
    expect(summaryOf(items(values))).toBe(text)
  })
})

it('survives a shortcut whose command cannot be read', () => {
  // The first is not JSON, the second is JSON but holds no commands, and the third has no
  // `context`. Each gives an empty list instead of an error.
  expect([commandsOf({ context: '{broken' }), commandsOf({ context: '7' }), commandsOf({})]).toEqual([[], [], []])
})

it('gives only the built-in shortcuts a name in the user’s language', () => {
  // The stored name is the same in both cases; the flags make the difference.
  expect(shortcutName({ name: '设备全开', origin: 1, isAll: 1 })).toBe('All devices on')
  expect(shortcutName({ name: '设备全开', origin: 0, isAll: 0 })).toBe('设备全开')
})
