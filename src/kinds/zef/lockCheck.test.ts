/*
 * Checks which commands `lockRefusal` forbids and with what words, through tables of locks and
 * settings. Each case starts from the same settings for a running, cooling unit and changes a few.
 * An empty or undefined reason means that the command must be allowed.
 */
import { beforeAll, expect, it } from 'vitest'
import type { Item } from '@/features/control/spec'
import { allTexts } from '@/locale'
import { lockRefusal } from './lockCheck'

// The expected reasons are real sentences, so the texts must be loaded before the first case.
beforeAll(allTexts)

/**
 * Gives each lock only its `origin`, the one field that `lockRefusal` reads of it. The speeds
 * decide how a locked speed is compared: with "6" among them the unit counts as one of seven
 * speeds.
 */
const items = (locks: object, speeds = ['1', '2', '3', '4', '5', '6', '7', '8']) => ({
  ...Object.fromEntries(Object.entries(locks).map(([name, origin]) => [name, { origin } as Item])),
  fan7SpeedSetting: { options: speeds.map((value) => ({ value })) } as unknown as Item,
})
const values = { onOff: '1', runMode: '2', tempSetting: '24', fan7SpeedSetting: '3' }
const plain = { indoorType: '1' }
/**
 * With this model, lock "2" leaves cooling, so heating is refused with "Cool"; for `plain` the
 * same lock leaves heating.
 */
const like = { ...plain, modelId: 'zef-v8' }
/**
 * Without "6", and with a unit that is neither type "13" nor an AHUkit, the names for three speeds
 * apply.
 */
const three = ['2', '3', '4', '5', '14']

it.each([
  ['switching off', plain, { lockOn: '1' }, { onOff: '0' }, 'Cannot be switched off'],
  ['switching on', plain, { lockOff: '1' }, {}, 'Cannot be switched on'],
  ['nothing else of a unit that is off', plain, { lockMode: '1', lockFanSpeed: '1' }, { onOff: '0', runMode: '3' }, ''],
  ['heat while cooling is locked', plain, { lockMode: '1' }, { runMode: '3' }, 'Device locked: Cool'],
  ['cool while heating is locked', plain, { lockMode: '2' }, {}, 'Device locked: Heat'],
  ['heat, where locks are numbered like modes', like, { lockMode: '2' }, { runMode: '3' }, 'Device locked: Cool'],
  ['cool while only the fan may run', plain, { lockMode: '3' }, {}, 'Device locked: Fan'],
  [
    'too cold',
    plain,
    { isLockCoolingTempLower: '1', lockCoolingTempLowerLimit: '26' },
    {},
    'Minimum temperature locked: 26.0℃',
  ],
  [
    'no warmth by the lock for the cold',
    plain,
    { isLockCoolingTempLower: '1', lockCoolingTempLowerLimit: '26' },
    { runMode: '3' },
    '',
  ],
  ['another of seven speeds', plain, { lockFanSpeed: '1', lockFan7Speed: '5' }, {}, 'Device locked: Fan speed 5'],
  [
    'no automatic fan that is locked so',
    plain,
    { lockFanSpeed: '1', lockFan7Speed: '14' },
    { fan7SpeedSetting: '8' },
    '',
  ],
  ['a fan whose speed is not known', plain, { lockFanSpeed: '1', lockFan7Speed: '' }, {}, 'Instruction conflicts'],
])('a lock forbids %s', (_, unit, locks, set, reason) => {
  // Every setting counts as told here, so no lock is skipped for that reason.
  const said = lockRefusal(unit, items(locks), { ...values, ...set }, Object.keys(values))
  if (reason) expect(said).toContain(reason)
  else expect(said).toBeUndefined()
})

// Speed "5" is compared as "4", so a lock on "4" allows it. Speed "2" under a lock on "3" is
// refused with the name of "3".
it.each([
  ['4', '5', undefined],
  ['3', '3', undefined],
  ['3', '2', 'Medium fan speed'],
])('a fan of three speeds, locked to %s and set to %s', (lock, speed, reason) => {
  const locks = items({ lockFanSpeed: '1', lockFan7Speed: lock }, three)
  const said = lockRefusal(plain, locks, { ...values, fan7SpeedSetting: speed }, Object.keys(values))
  if (reason) expect(said).toContain(reason)
  else expect(said).toBeUndefined()
})

it('says nothing of what the unit is not told', () => {
  // Three of these locks would each refuse `values`: the unit is to be on, cool and blow at "3".
  // None applies, since only the swing is told.
  const locks = items({ lockMode: '2', lockOff: '1', lockFanSpeed: '1', lockFan7Speed: '5' })
  expect(lockRefusal(plain, locks, values, ['swingUpDown'])).toBeUndefined()
})
