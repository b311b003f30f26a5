import { answers, lists as listed, shapes } from 'virtual:answers'
import { timestampToTime } from '@/utils/time'
import type { Envelope } from './calls'

type Row = Record<string, unknown>
const lists = new Set(listed)
const isObject = (value: unknown): value is object => typeof value === 'object' && value !== null

function fit(value: object, place?: number): void {
  if (Array.isArray(value)) {
    // plain values stay: a curve has null where nothing was measured
    for (const one of value) if (isObject(one)) fit(one, place)
    return
  }
  const row = value as Row
  const { lists = [], records = [], times = [], inner } = place === undefined ? {} : shapes[place]!
  for (const name of lists) row[name] ??= []
  for (const name of records) row[name] ??= {}
  for (const name of times) if (row[name]) row[name] = timestampToTime(row[name] as string | number)
  for (const name in row) {
    const one = row[name]
    if (one === null) row[name] = undefined
    else if (typeof one === 'object') fit(one, inner?.[name] ?? inner?.['*'])
  }
}

/**
 * Makes an answer fit its type in `calls`, whatever form the cloud gives it: null counts as missing, what the type has
 * as a list or a record is there, if empty, and a `Time` is on the project's clock.
 */
export function fitted<T>(name: string, answer: Envelope<T>): Envelope<T> {
  if (isObject(answer.data)) fit(answer.data, answers[name])
  else if (answer.success && lists.has(name)) answer.data = [] as T
  else if (answer.data === null) delete answer.data
  return answer
}
