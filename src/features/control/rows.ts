import type { Commands, Given, Sign, Story } from './spec'

/** What rows of commands have in common. */

/** no sign, no chip, no line */
export const nothing = () => undefined
/** a glyph for each value */
export const signOf = (prefix: string) => (value: string) => ({ glyph: prefix + value })

/** its value says enough */
export const inWords: Story = ({ word }) => word
export const named: Story = ({ title, word, value, unit }) => {
  const figure = word || value
  return title && `${title} ${figure}${/\d$/.test(figure) ? unit : ''}`
}
export const withSign =
  (sign: (value: string) => Sign): Story =>
  ({ word, value }) => ({ text: word, glyph: sign(value).glyph })

/** The speed of a fan: the higher, the fuller its bar. What stands above the seven chooses by itself. */
export const speed = {
  glyph: 'icon-fengsu-xiao',
  sign: (value: string): Sign => (Number(value) < 8 ? { step: true } : { glyph: 'control-fan7SpeedSetting8' }),
  log: ({ word, value }: Given) => (Number(value) ? { text: word, glyph: `control-fan7SpeedSetting${value}` } : ''),
}

/** The same commands without help; those that are `open` cannot be left alone, also for many units. */
export const opened = <U>(commands: Commands<U>, open: (name: string) => boolean): Commands<U> =>
  Object.fromEntries(
    Object.entries(commands).map(([name, row]) => [name, { ...row, tip: undefined, plain: open(name) }]),
  )
