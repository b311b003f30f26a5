import { inChinese, numberLang, t, written } from '@/locale'

export { written }
/**
 * A reading or a setting with the decimal mark of the language: "23.50" is "23,50" in German. `digits` rounds it to so
 * many after the point. Only to be shown: the cloud and inputs take points.
 */
export function decimal(value: string | number, digits?: number): string {
  const text = digits === undefined ? String(value) : Number(value).toFixed(digits)
  const mark = (0.1).toLocaleString(numberLang())[1]!
  return text.replace(/^(-?\d+)\.(?=\d+$)/, `$1${mark}`)
}
/** A temperature, set or measured: always with one digit after the point, so that it looks the same everywhere. */
export const degrees = (value: unknown, unit = '℃') =>
  (value !== '' && Number.isFinite(Number(value)) ? decimal(Number(value), 1) : String(value)) + unit
/** A reading or a setting that stands beside its unit. */
export const besideUnit = (value: string | number, unit = '') => (unit === '℃' ? degrees(value, '') : decimal(value))
/** An amount of money: always two digits after the point. What is no number stays as it is. */
export const money = (amount: number | string) =>
  Number.isFinite(Number(amount))
    ? Number(amount).toLocaleString(numberLang(), { minimumFractionDigits: 2, maximumFractionDigits: 2 })
    : String(amount)
/** A number to reckon with, or for a drawing. */
export const rounded = (value: number, digits: number) => Number(value.toFixed(digits))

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
/** A value at the scale of a chart, with all its digits; thousands are apart in Chinese, too. */
export const scaled = (value: number) => (value || 0).toLocaleString(numberLang(), { maximumFractionDigits: 20 }) // not "-0", at which some scales begin

/** A value of a curve as text; small ones keep two digits after the point. */
export function measured(value: number): string {
  if (Math.abs(value) < 1000) return written(Math.round(value * 100) / 100)
  const { value: shown, tenThousands } = figureOf(value)
  return written(shown) + (tenThousands ? t('pages.zef-energy.energy-statistics.万') : '')
}
