import first from 'virtual:answers?first'
import { timestampToTime } from '@/utils/time'
import type { Envelope } from './calls'

type Row = Record<string, unknown>
type Shapes = typeof first

let others: Shapes | undefined
/** Takes what is told of the answers that the first pages do not ask for. */
export const learnShapes = (told: Shapes) => void (others = told)
const shapesFor = (name: string): Shapes =>
  name in first.answers || first.lists.includes(name) || !others ? first : others

const isObject = (value: unknown): value is object => typeof value === 'object' && value !== null

/** A cloud may write a number as a text: "0" would not be nothing, and "1" + "2" would be "12". */
const numberOf = (value: unknown): unknown =>
  Array.isArray(value)
    ? value.map(numberOf)
    : typeof value === 'string' && value.trim() && Number.isFinite(Number(value))
      ? Number(value)
      : value

function fit(value: object, shapes: Shapes['shapes'], place?: number): void {
  if (Array.isArray(value)) {
    for (const one of value) if (isObject(one)) fit(one, shapes, place)
    // a row that is null is none, but a curve has null where nothing was measured
    if (value.includes(null) && (place !== undefined || value.some(isObject)))
      value.splice(0, value.length, ...value.filter((one) => one !== null))
    return
  }
  const row = value as Row
  const { lists = [], records = [], times = [], numbers = [], inner } = place === undefined ? {} : shapes[place]!
  for (const name of lists) row[name] ??= []
  for (const name of records) row[name] ??= {}
  for (const name of times) if (row[name]) row[name] = timestampToTime(row[name] as string | number)
  for (const name of numbers) if (row[name]) row[name] = numberOf(row[name])
  for (const name in row) {
    const one = row[name]
    if (one === null) row[name] = undefined
    else if (typeof one === 'object') fit(one, shapes, inner?.[name] ?? inner?.['*'])
  }
}

/**
 * Makes an answer fit its type in `calls`, whatever form the cloud gives it: null counts as missing, what the type has
 * as a list or a record is there, if empty, a number is no text, and a `Time` is on the project's clock.
 */
export function fitted<T>(name: string, answer: Envelope<T>): Envelope<T> {
  const { shapes, answers, lists, numbers } = shapesFor(name)
  if (isObject(answer.data)) fit(answer.data, shapes, answers[name])
  else if (answer.success && lists.includes(name)) answer.data = [] as T
  else if (answer.data === null) delete answer.data
  else if (numbers.includes(name)) answer.data = numberOf(answer.data) as T
  return answer
}
