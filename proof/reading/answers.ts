import type { EndpointName } from '@/api/endpoints'
import { asked } from '../../cloud/asked'

/** Lists may come in another order, and the words of a command follow from the rest of it. */
const inOrder = (field: string, value: unknown) => {
  if (field === 'context') return JSON.parse(String(value)) as unknown
  return field === 'orderName' ? undefined : Array.isArray(value) ? value.toSorted() : value
}
const isId = (field: string) => /^(id|nid|\w+Id)$/.test(field)

/** The ids of all things that a call names, but for the project that it is about. */
export function idsIn(ask: unknown, field = 'id'): string[] {
  if (Array.isArray(ask)) return ask.flatMap((one) => idsIn(one, field))
  if (ask && typeof ask === 'object') return Object.entries(ask).flatMap(([name, value]) => idsIn(value, name))
  return ask && /id(s|List)?$/i.test(field) && !/^project/.test(field) ? [String(ask)] : []
}

/** All records in an answer, as texts. */
function recordsIn(answer: unknown): string[] {
  if (!answer || typeof answer !== 'object') return []
  const isRecord = !Array.isArray(answer) && Object.keys(answer).some(isId)
  return [...(isRecord ? [JSON.stringify(answer, inOrder)] : []), ...Object.values(answer).flatMap(recordsIn)]
}

/** Whether a record, as a text, goes by one of these ids, and these words speak of it. */
export function isMeant(record: string, ids: readonly string[], words: string): boolean {
  const own = Object.entries(JSON.parse(record) as object).flatMap(([field, id]) => (isId(field) ? String(id) : []))
  const texts = [...record.matchAll(/:"([^"]{3,})"/g)].map(([, text]) => text!)
  return own.some((id) => ids.includes(id)) && texts.some((text) => words.includes(text))
}

/** Keeps what somebody's pages have asked for, to see later what has become of it. */
export function questionsOf(who: string) {
  const questions = new Map<string, [EndpointName, object]>()
  return {
    clear: () => questions.clear(),
    note(name: EndpointName, ask: object): string {
      const key = `${name} ${JSON.stringify(ask)}`
      questions.set(key, [name, ask])
      return key
    },
    /** the records that the cloud answers each question with at this moment */
    async answers(): Promise<Map<string, string[]>> {
      const all = [...questions].map(
        async ([key, [name, ask]]) => [key, recordsIn((await asked(name, ask, who)).data)] as const,
      )
      return new Map(await Promise.all(all))
    },
  }
}
