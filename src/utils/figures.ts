import { inChinese, t } from '@/locale'

/** A figure as it is shown. Chinese counts above 100,000 in ten thousands. */
export interface Figure {
  readonly value: number
  readonly tenThousands: boolean
}
const tenths = (value: number) => Math.round(value * 10) / 10

/** Rounds an amount in the same way for every page: one digit after the point below 1,000, none above. */
export function figureOf(amount?: number | null): Figure {
  const value = Math.abs(amount || 0) < 1000 ? tenths(amount || 0) : Math.round(amount!)
  const tenThousands = value > 100_000 && inChinese()
  return { value: tenThousands ? tenths(value / 10_000) : value, tenThousands }
}
/** In English with a comma between the thousands. */
export const written = (value: number) => (inChinese() ? String(value) : value.toLocaleString('en'))

/** A value of a curve as text; small ones keep two digits after the point. */
export function measured(value: number): string {
  if (Math.abs(value) < 1000) return written(Math.round(value * 100) / 100)
  const { value: shown, tenThousands } = figureOf(value)
  return written(shown) + (tenThousands ? t('pages.zef-energy.energy-statistics.万') : '')
}
