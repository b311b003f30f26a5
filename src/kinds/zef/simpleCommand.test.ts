/*
 * Checks both directions: the commands built from the four values, and the values read back from a
 * stored command.
 */
import { expect, it } from 'vitest'
import { simpleCommand, simpleValues } from './simpleCommand'

/**
 * An empty command supplies the defaults, and each example changes only what it names.
 */
const text = (values: Partial<ReturnType<typeof simpleValues>>) =>
  simpleCommand({ ...simpleValues([]), ...values })
    .map(({ name, value }) => `${name}=${value}`)
    .join(' ')

it.each([
  [{}, 'onOff=1 runMode=2 tempSetting=26 fan7SpeedSetting=8'],
  [{ runMode: '1' }, 'onOff=1 runMode=1 fan7SpeedSetting=8'],
  [{ runMode: '6' }, 'onOff=1 runMode=6 tempSetting=26'],
  [{ onOff: '0', runMode: '3' }, 'onOff=0'],
])('says only what the mode uses: %j', (values, command) => expect(text(values)).toBe(command))

it('shows a stored command again; one that switches off has nothing else to show', () => {
  const stored = [
    { name: 'runMode', value: '3' },
    { name: 'tempSetting', value: 22 },
  ]
  // The number 22 comes back as '22'; the missing power and speed take their defaults.
  expect(simpleValues(stored)).toMatchObject({ onOff: '1', runMode: '3', tempSetting: '22', fan7SpeedSetting: '8' })
  // Switched off, the stored mode '3' gives way to the default '2'.
  expect(simpleValues([...stored, { name: 'onOff', value: '0' }])).toMatchObject({ onOff: '0', runMode: '2' })
})
