import { t, type TextKey } from '@/locale'
import { besideUnit } from '@/utils/figures'
import { join, ofFan } from '@/utils/words'
import { UNSET, type Chip, type Commands, type Given, type Sign, type Story } from './spec'

/** Parts that the rows of `Commands` have in common. */

/** for a row without a sign, a chip or a line in the log */
export const nothing = () => undefined
/** a glyph for each value */
export const signOf = (prefix: string) => (value: string) => ({ glyph: prefix + value })

type Words = Readonly<Record<string, TextKey>>
/** Two tiles for what is only switched off ("0") and on ("1"). It is left alone until somebody adds it. */
export const offAndOn = (words: Readonly<Record<'0' | '1', TextKey>>) =>
  ({ look: 'options', usual: UNSET, columns: 2, words, sign: nothing }) as const
/** a chip with the app's own word for the value */
export const chipIn =
  (words: Words, glyph: string) =>
  (value: string): Chip | undefined =>
    words[value] && { text: t(words[value]), glyph }

/** a lock that was set or taken off */
export const locked = ({ value, title }: Given) =>
  value === '0' ? join(t('pages.reports.task-detail.utils.解除'), title) : title
/** the log shows the word for the value alone */
export const inWords: Story = ({ word }) => word
export const named: Story = ({ title, word, value, unit }) => {
  const figure = besideUnit(word || value, unit)
  return title && `${title} ${figure}${/\d$/.test(figure) ? unit : ''}`
}
export const withSign =
  (sign: (value: string) => Sign): Story =>
  ({ word, value }) => ({ text: word, glyph: sign(value).glyph })

/** The speed of a fan, as a bar that grows with it. Values above 7 mean automatic. */
export const speed = {
  glyph: 'icon-fengsu-xiao',
  sign: (value: string): Sign => (Number(value) < 8 ? { step: true } : { glyph: 'control-fan7SpeedSetting8' }),
  log: ({ word, value }: Given) =>
    Number(value) ? { text: ofFan(word), glyph: `control-fan7SpeedSetting${value}` } : '',
}

/**
 * The same commands without their help texts. Those for which `open` is true cannot be left out, not even for many
 * units.
 */
export const opened = <U>(commands: Commands<U>, open: (name: string) => boolean): Commands<U> =>
  Object.fromEntries(
    Object.entries(commands).map(([name, row]) => [name, { ...row, tip: undefined, plain: open(name) }]),
  )
