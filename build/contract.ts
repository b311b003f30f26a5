import { readdirSync } from 'node:fs'
import { resolve } from 'node:path'
import ts from 'typescript'
import type { Plugin } from 'vite'
import { firstSources } from './first.ts'

/** A type of `src/api/calls`, as far as it matters at run time. */
export type Told =
  | { is: 'text' | 'number' | 'flag' | 'time' | 'any' }
  | { is: 'list'; of: Told }
  /** a record with whatever keys */
  | { is: 'table'; of: Told }
  /** an `open` one may have other fields */
  | { is: 'record'; fields: Record<string, { told: Told; optional: boolean }>; open: boolean }

const FOLDER = 'src/api/calls'
const PLAIN = [
  ['any', ts.TypeFlags.Any | ts.TypeFlags.Unknown | ts.TypeFlags.Never],
  ['text', ts.TypeFlags.StringLike],
  ['number', ts.TypeFlags.NumberLike],
  ['flag', ts.TypeFlags.BooleanLike],
] as const

/** What `src/api/calls` says that each endpoint is asked and answers. A record may contain itself. */
export function contract(): Record<string, { asks?: Told; answers: Told }> {
  const program = ts.createProgram([`${FOLDER}/index.ts`], { strict: true, types: [], lib: ['lib.es5.d.ts'] })
  const checker = program.getTypeChecker()
  const known = new Map<ts.Type, Told>()

  function describe(given: ts.Type, at: ts.Node): Told {
    const type = checker.getNonNullableType(given)
    const old = known.get(type)
    if (old) return old
    const either = type.isUnion() ? type.types : [type]
    const plain = new Set(either.map(({ flags }) => PLAIN.find(([, one]) => one & flags)?.[0]))
    if (plain.size > 1) return { is: 'any' }
    const [is] = plain
    if (is) return { is }
    const item = checker.isArrayLikeType(type) && checker.getIndexTypeOfType(type, ts.IndexKind.Number)
    if (item) return { is: 'list', of: describe(item, at) }
    const fields = either.flatMap((one) => checker.getPropertiesOfType(one))
    const value = !fields.length && checker.getIndexTypeOfType(type, ts.IndexKind.String)
    if (value) return { is: 'table', of: describe(value, at) }

    const told: Told = { is: 'record', fields: {}, open: !!checker.getIndexInfosOfType(type).length }
    known.set(type, told)
    for (const field of fields) {
      // a field that came through `Pick` or `Omit` has only the place where it was first written
      const written = (field.declarations?.[0] as ts.PropertySignature | undefined)?.type?.getText()
      told.fields[field.name] = {
        told: written === 'Time' ? { is: 'time' } : describe(checker.getTypeOfSymbolAtLocation(field, at), at),
        optional: !!(field.flags & ts.SymbolFlags.Optional),
      }
    }
    return told
  }

  const calls = program
    .getSourceFile(`${FOLDER}/index.ts`)!
    .statements.find((one) => ts.isInterfaceDeclaration(one) && one.name.text === 'Calls')!
  return Object.fromEntries(
    checker.getPropertiesOfType(checker.getTypeAtLocation(calls)).map((call) => {
      const [signature] = checker.getTypeOfSymbolAtLocation(call, calls).getCallSignatures()
      const [ask] = signature!.getParameters()
      const asks = ask && describe(checker.getTypeOfSymbolAtLocation(ask, calls), calls)
      return [call.name, { asks, answers: describe(signature!.getReturnType(), calls) }]
    }),
  )
}

/** What the client has to see to in a record, or in each record of a list. */
export interface Shape {
  /** lists and records that are always there */
  lists?: string[]
  records?: string[]
  times?: string[]
  /** numbers, and lists of them */
  numbers?: string[]
  /** the places in `shapes` of what is within these fields; "*" stands for all fields */
  inner?: Record<string, number>
}

const fieldsOf = (told: Told) =>
  told.is === 'record' ? told.fields : told.is === 'table' ? { '*': { told: told.of, optional: true } } : {}
const rowOf = (told: Told): Told => (told.is === 'list' ? rowOf(told.of) : told)

/** The shapes of all answers of these calls with which the client has anything to do. */
function shapesOfAnswers(calls: ReturnType<typeof contract>) {
  const shapes: Shape[] = []
  const places = new Map<Told, number>()

  function matters(told: Told, seen = new Set<Told>()): boolean {
    if (seen.has(told)) return false
    seen.add(told)
    return Object.values(fieldsOf(told)).some(
      ({ told: inner, optional }) =>
        inner.is === 'time' ||
        rowOf(inner).is === 'number' ||
        (!optional && ['list', 'record'].includes(inner.is)) ||
        matters(rowOf(inner), seen),
    )
  }
  function placeOf(told: Told): number | undefined {
    if (places.has(told) || !matters(told)) return places.get(told)
    const fields = Object.entries(fieldsOf(told))
    const named = (is: Told['is']) =>
      fields
        .filter(([, { told: one, optional }]) => one.is === is && (is === 'time' || !optional))
        .map(([name]) => name)
    const numbers = fields.flatMap(([name, { told: one }]) => (rowOf(one).is === 'number' ? name : []))
    const shape: Shape = { lists: named('list'), records: named('record'), times: named('time'), numbers }
    places.set(told, shapes.push(shape) - 1)
    const inner = fields.flatMap(([name, { told: one }]) => {
      const place = placeOf(rowOf(one))
      return place === undefined ? [] : [[name, place] as const]
    })
    if (inner.length) shape.inner = Object.fromEntries(inner)
    for (const key of ['lists', 'records', 'times', 'numbers'] as const) if (!shape[key]!.length) delete shape[key]
    return places.get(told)
  }
  const answers: Record<string, number> = {}
  const lists: string[] = []
  const numbers: string[] = []
  for (const [name, call] of Object.entries(calls)) {
    const place = placeOf(rowOf(call.answers))
    if (place !== undefined) answers[name] = place
    if (call.answers.is === 'list') lists.push(name)
    if (call.answers.is === 'number') numbers.push(name)
  }
  return { shapes, answers, lists, numbers }
}

const SHAPES = /^virtual:answers\?(first|rest)$/
/**
 * Gives the client what the types say of answers, so that it can make what arrives fit them: those that the first pages
 * ask for apart from the rest.
 */
export function answerShapes(): Plugin {
  let calls: ReturnType<typeof contract> | undefined
  return {
    name: 'answer-shapes',
    resolveId: (id) => (SHAPES.test(id) ? id : undefined),
    watchChange: () => void (calls = undefined),
    load(id) {
      const [, part] = SHAPES.exec(id) ?? []
      if (!part) return undefined
      for (const file of readdirSync(FOLDER)) this.addWatchFile(resolve(FOLDER, file))
      const early = new Set(Array.from(firstSources().matchAll(/\bapi\.(\w+)/g), ([, name]) => name))
      // unit tests open no page that would load the rest
      const isFirst = (name: string) => !!process.env.VITEST || early.has(name)
      const wanted = Object.entries((calls ??= contract())).filter(([name]) => isFirst(name) === (part === 'first'))
      return `export default ${JSON.stringify(shapesOfAnswers(Object.fromEntries(wanted)))}`
    },
  }
}
