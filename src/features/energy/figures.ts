import { textLang } from '@/locale'

/** A figure as it is shown. Chinese counts above 100,000 in ten thousands, with one digit after the point. */
export interface Figure {
  readonly value: number
  readonly tenThousands: boolean
}
/** In English with a comma between the thousands. */
export const written = (value: number) => (textLang() === 'zh-Hans' ? String(value) : value.toLocaleString('en'))
const isLarge = (value: number) => value > 100_000 && textLang() === 'zh-Hans'

/** kWh without a fraction; digits are cut, not rounded. */
export function energyFigure(energy?: number | null): Figure {
  const amount = energy || 0
  const tenThousands = isLarge(amount)
  return { value: tenThousands ? Math.trunc(amount / 1000) / 10 : Math.trunc(amount), tenThousands }
}

const rounded = (value: number) => Number(value.toFixed(1))

/** Money, and a saving that is counted exactly: rounded to one digit after the point. */
export function moneyFigure(amount?: number | null): Figure {
  const value = rounded(amount || 0)
  const tenThousands = isLarge(value)
  return { value: Math.abs(tenThousands ? rounded(value / 10_000) : value), tenThousands }
}

/** A change in per cent, as `MonthOnMonth` takes it. */
export const changeFigure = (rate = 0) => ({ value: moneyFigure(rate).value, isUp: rate > 0 })

/** A price as it is typed: the digits after the second one behind the point are cut. Nothing when it is no price. */
export function readPrice(typed: string): string | undefined {
  const text = typed.trim().replace(',', '.')
  if (!/^(\d+\.?\d*|\.\d+)$/.test(text) || Number(text) > 100) return undefined
  const [whole, rest = ''] = text.split('.')
  return (whole || '0') + (rest && `.${rest.slice(0, 2)}`)
}
