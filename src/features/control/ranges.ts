import type { ActionItem, Limit } from '@/api/calls/control'
import { isSet, type Item, type Items, type Values } from './spec'

/** Between which figures a command can be set. */
export interface Range {
  min: number
  max: number
  step: number
}
type Ends = Partial<Pick<Range, 'min' | 'max'>>

export const takes = ({ min, max }: Range, value: string) =>
  isSet(value) && Number(value) >= min && Number(value) <= max

/** the command, such as the mode, whose value decides the range of this one */
export const masterOf = (item?: ActionItem) =>
  item?.relateCtrl?.find(({ value }) => value.some(({ limit }) => limit))?.fromCtrlName

const number = (value: unknown, fallback: number) =>
  value === undefined || value === '' ? fallback : Number(value) || fallback

/** The range while no mode is set: from the lowest to the highest value that any offered mode allows. */
function widest(rules: readonly { masterValue: string; limit?: Limit }[], master?: Item): Limit | undefined {
  const limits = rules.flatMap(({ masterValue, limit }) =>
    limit && master?.options.some(({ value }) => value === masterValue) ? limit : [],
  )
  const all = (end: 'min' | 'max') => limits.map((limit) => Number(limit[end]))
  return limits[0] && { ...limits[0], min: Math.min(...all('min')), max: Math.max(...all('max')) }
}

/**
 * The range that the values `beside` a command leave to it, else its own. `shared` is what all chosen units have in
 * common, and replaces its own range.
 */
export function rangeIn(items: Items, name: string, beside: Values, shared?: Ends): Range {
  const item = items[name]
  const related = item?.relateCtrl
    ?.map(({ fromCtrlName, value }) => value.find((rule) => rule.limit && rule.masterValue === beside[fromCtrlName]))
    .findLast(Boolean)?.limit
  const limit =
    related ??
    item?.limit ??
    item?.relateCtrl?.map((rule) => widest(rule.value, items[rule.fromCtrlName])).find(Boolean)
  const fallback = name.startsWith('lock') ? 10 : 16
  const own = {
    // a figure whose values are listed goes from the first to the last of them
    min: number(limit?.min ?? item?.options[0]?.value, fallback),
    max: number(limit?.max ?? item?.options.at(-1)?.value, 30),
  }
  return { ...own, ...(!related && shared), step: number(limit?.step, 1) }
}

/** The range in which all of these overlap. */
export const within = (range: Range, ...others: readonly (Ends | undefined)[]): Range => ({
  ...range,
  min: Math.max(range.min, ...others.map((one) => one?.min ?? -Infinity)),
  max: Math.min(range.max, ...others.map((one) => one?.max ?? Infinity)),
})
