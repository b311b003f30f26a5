import { contract, type Told } from '../build/contract.ts'
import type { Envelope } from '../src/api/calls'
import { endpoints, type EndpointName } from '../src/api/endpoints'
import { chance, localText } from './core/clock'
import { manners } from './core/serve'
import { sites } from './projects'

/**
 * For tests: turns the local cloud into one that was not made for this app. It refuses what `src/api/calls` does not
 * name, and tells its answers in other forms than the local cloud does, all of which the app has to read.
 */
export interface Form {
  /** whatever is missing or an empty list: is null, or is left out */
  empty?: 'null' | 'out'
  /** ids of digits alone are numbers where the local cloud has texts, and the reverse: everywhere, or in some answers */
  ids?: 'turned' | 'mixed'
  /** a `Time`: in ms, or as a text in Greenwich time */
  times?: 'ms' | 'zoned'
  /** numbers are written as texts */
  numbers?: 'texts'
  /** lists of records end with a row that is null */
  rows?: 'null'
  /** leaves out this optional field of an endpoint's answer, "name.field.field", or all with "*" */
  without?: string
}
export const FORMS: Readonly<Record<string, Form>> = {
  usual: {},
  nulls: { empty: 'null', ids: 'turned', times: 'ms', rows: 'null' },
  gaps: { empty: 'out', ids: 'mixed', times: 'zoned', numbers: 'texts' },
}

const calls = contract() as Record<EndpointName, { asks?: Told; answers: Told } | undefined>
const ANY: Told = { is: 'any' }

type Rec = Record<string, unknown>
const isRecord = (value: unknown): value is Rec => typeof value === 'object' && value !== null && !Array.isArray(value)

/** What is wrong with a value that was sent, by the way to it. In a query everything is a text. */
function faultIn(value: unknown, told: Told, way: string): string | undefined {
  if (value === null || value === undefined || told.is === 'any') return undefined
  if (told.is === 'list' && typeof value === 'string') return undefined
  if (told.is === 'list')
    return Array.isArray(value) ? first(value, (one, i) => faultIn(one, told.of, `${way}[${i}]`)) : `${way} is no list`
  if (told.is === 'record' || told.is === 'table') {
    if (!isRecord(value)) return `${way} is no record`
    return first(Object.entries(value), ([name, one]) => {
      const field = told.is === 'table' ? told.of : (told.fields[name]?.told ?? (told.open ? ANY : undefined))
      return field ? faultIn(one, field, `${way}.${name}`) : `${way}.${name} is unknown`
    })
  }
  const wants = { text: /./s, time: /./s, number: /^-?[\d.]*$/, flag: /^(true|false|)$/ }[told.is]
  return typeof value !== 'object' && (value === '' || wants.test(String(value)))
    ? undefined
    : `${way} is no ${told.is}`
}
function first<T>(list: readonly T[], look: (one: T, index: number) => string | undefined) {
  for (const [i, one] of list.entries()) {
    const found = look(one, i)
    if (found) return found
  }
  return undefined
}

/** `iconId` is an address, `gmtZoneId` a text such as "GMT+01:00", and `sysId` the code of a machine */
const ID = /^id$|(?<!icon|gmtZone|sys)(Id|Ids)$/
/** numbers that stand for the ids which are none here */
const FIRST = 9_000_000_001
const numbered: string[] = []
function turned(value: unknown): unknown {
  if (typeof value === 'number') return String(value)
  if (typeof value !== 'string' || !value) return value
  if (/^-?\d{1,15}$/.test(value)) return Number(value)
  if (!numbered.includes(value)) numbered.push(value)
  return FIRST + numbered.indexOf(value)
}
/** Gives a question the ids that the local cloud knows. */
function meant(ask: unknown): unknown {
  if (Array.isArray(ask)) return ask.map(meant)
  if (isRecord(ask)) return Object.fromEntries(Object.entries(ask).map(([name, one]) => [name, meant(one)]))
  if (typeof ask === 'number') return numbered[ask - FIRST] ?? ask
  if (typeof ask !== 'string') return ask
  return ask.replace(/(?<!\d)900\d{7}(?!\d)/g, (id) => numbered[Number(id) - FIRST] ?? id)
}

/** the clock of the project that was asked about last: the app shows one at a time */
let zone = 0
function lookAt(ask: unknown) {
  const { projectId, projectCode } = (isRecord(ask) ? ask : {}) as Record<string, unknown>
  const site = [...sites.values()].find(({ id, code }) => id === String(projectId) || code === projectCode)
  if (site) ({ zone } = site)
}
function retimed(value: unknown, times: Form['times']): unknown {
  const text = /^(\d{4}-\d\d-\d\d)(?: (\d\d:\d\d(?::\d\d)?))?$/.exec(String(value))
  if (!times || !text) return value
  const moment = Date.parse(`${text[1]}T${text[2] ?? '00:00'}Z`) - zone * 3_600_000
  return times === 'ms' ? moment : `${localText(moment, 0).replace(' ', 'T')}.000+0000`
}

function retold(value: unknown, told: Told, form: Form, way: string, optional = true): unknown {
  const blank = form.empty === 'null' ? null : undefined
  if (value === null || value === undefined) return form.empty ? blank : value
  if (optional && form.without && way.includes('.')) {
    if (form.without === '*') leftOut.add(way)
    if (form.without === '*' || form.without === way) return undefined
  }
  if (Array.isArray(value)) {
    if (!value.length && form.empty) return blank
    const of = told.is === 'list' ? told.of : ANY
    const rows = value.map((one) => (isRecord(one) || of.is === 'number' ? retold(one, of, form, way, false) : one))
    return form.rows && of.is === 'record' ? [...rows, null] : rows
  }
  if (isRecord(value)) {
    const fields = told.is === 'record' ? told.fields : {}
    const names = new Set([...Object.keys(value), ...(form.empty === 'null' ? Object.keys(fields) : [])])
    return Object.fromEntries(
      [...names].map((name) => {
        const field = fields[name] ?? { told: told.is === 'table' ? told.of : ANY, optional: told.is !== 'table' }
        const one = value[name]
        const given = form.ids && ID.test(name) ? (Array.isArray(one) ? one.map(turned) : turned(one)) : one
        return [name, retold(given, field.told, form, `${way}.${name}`, field.optional)]
      }),
    )
  }
  if (told.is === 'number' && form.numbers) return String(value)
  return told.is === 'time' ? retimed(value, form.times) : value
}

/** the optional fields that "*" has left out since the form was chosen */
export const leftOut = new Set<string>()
/** what was refused since the form was chosen: the app may have kept it from its user */
export const refused: string[] = []

/** From now on the cloud is strict, and tells its answers in this form; without one it is the usual cloud again. */
export function speak(form?: Form) {
  refused.splice(0)
  leftOut.clear()
  Object.assign(manners, form ? { asked, meant, told: toldIn(form) } : USUAL)
}
const USUAL: typeof manners = { asked: undefined, meant: undefined, told: undefined }
/** Lets a test ask the usual cloud something. Meanwhile nobody else may be answered: so `ask` waits for no network. */
export async function plainly<T>(ask: () => Promise<T>): Promise<T> {
  const before = { ...manners }
  Object.assign(manners, USUAL)
  try {
    return await ask()
  } finally {
    Object.assign(manners, before)
  }
}
function asked(names: readonly EndpointName[], ask: unknown): string | undefined {
  lookAt(ask)
  const faults = names.map((name) => {
    const { asks } = calls[name] ?? {}
    const { fixed = {} } = endpoints[name]
    const chosen = isRecord(ask) ? Object.fromEntries(Object.entries(ask).filter(([one]) => !(one in fixed))) : ask
    return asks && faultIn(chosen, asks, name)
  })
  const fault = faults.every(Boolean) ? faults[0] : undefined
  if (fault) refused.push(fault)
  return fault
}
const toldIn = (form: Form) => (names: readonly EndpointName[], answer: Envelope) => {
  const name = names.find((one) => calls[one]) ?? names[0]!
  const kept = form.ids === 'mixed' && chance(name) < 0.5
  const data = retold(answer.data, calls[name]?.answers ?? ANY, kept ? { ...form, ids: undefined } : form, name)
  return { ...answer, data }
}
