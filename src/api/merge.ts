import { t, type TextKey } from '@/locale'
import { dialogs } from '@/shell/dialogs'
import { same } from '@/utils/same'
import { listed } from '@/utils/words'
import { Undecided } from './change'

/**
 * Part of a record. When two people change one record, whoever saves later keeps what the other has changed and is
 * asked only where both have changed the same part.
 */
export interface Part<R> {
  /** fields that make sense only together */
  of: readonly (keyof R)[]
  /** its name in that question, where the record itself has none there */
  label?: TextKey
  /** its value in words */
  say(record: R): string
}

export interface Three<R> {
  /** as it was read */
  base: R
  /** as it is to be saved */
  mine: R
  /** as it is stored by now */
  now: R
  /** hears, in words, what others alone have changed: that is kept without a question */
  tell?(change: string): void
}

async function keepsMine(content: string): Promise<boolean> {
  const answer = await dialogs.confirm({
    title: t('merge.title'),
    content,
    confirmText: t('merge.mine'),
    cancelText: t('merge.theirs'),
  })
  if (answer === 'closed') throw new Undecided()
  return answer === 'confirm'
}

const taken = <R>(record: R, { of }: Part<R>) => of.map((name) => record[name])
export const agree = <R>(parts: readonly Part<R>[], a: R, b: R) =>
  parts.every((part) => same(taken(a, part), taken(b, part)))

/** the fields that were changed although they belong to no part */
function changedBeside<R extends object>(parts: readonly Part<R>[], { base, mine }: Pick<Three<R>, 'base' | 'mine'>) {
  const named = new Set(parts.flatMap(({ of }) => of))
  return (Object.keys(mine) as (keyof R)[]).filter((field) => !named.has(field) && !same(mine[field], base[field]))
}
/** Whether everything that was changed is stored `now`. */
export const arrived = <R extends object>(parts: readonly Part<R>[], drafts: Three<R>) =>
  agree(parts, drafts.mine, drafts.now) &&
  changedBeside(parts, drafts).every((field) => same(drafts.mine[field], drafts.now[field]))

/** Merges a record part by part. `name` is that of the record, if it is one of a list. */
export async function merged<R extends object>(
  parts: readonly Part<R>[],
  { base, mine, now, tell }: Three<R>,
  name = '',
): Promise<R> {
  const result = { ...now }
  // what belongs to no part goes to whoever has changed it
  for (const field of changedBeside(parts, { base, mine })) result[field] = mine[field]
  for (const part of parts) {
    let from = mine
    if (!agree([part], now, mine)) {
      const words = { what: name || t(part.label!), mine: part.say(mine) || '-', theirs: part.say(now) || '-' }
      if (agree([part], mine, base)) {
        from = now
        tell?.(t('merge.now', words))
      } else if (!agree([part], now, base) && !(await keepsMine(t('merge.both', words)))) from = now
    }
    for (const field of part.of) result[field] = from[field]
  }
  return result
}

/** The same for a list of records. Those without an id are new. */
export async function mergedList<R extends { id?: string | number }>(
  parts: readonly Part<R>[],
  { base, mine, now, tell }: Three<readonly R[]>,
  nameOf: (record: R) => string,
): Promise<R[]> {
  const find = (list: readonly R[], { id }: R) => (id === undefined ? undefined : list.find((one) => one.id === id))
  const result: R[] = []
  for (const theirs of now) {
    const [was, wish] = [find(base, theirs), find(mine, theirs)]
    if (was && wish) result.push(await merged(parts, { base: was, mine: wish, now: theirs, tell }, nameOf(was)))
    else if (!was) {
      result.push(theirs)
      if (!mine.some((one) => agree(parts, one, theirs))) tell?.(t('merge.isNew', { what: nameOf(theirs) }))
    } else if (!agree(parts, was, theirs) && !(await keepsMine(t('merge.removed', { what: nameOf(theirs) }))))
      result.push(theirs)
  }
  for (const wish of mine) {
    if (find(now, wish)) continue
    const was = find(base, wish)
    if (!was) {
      if (!result.some((one) => agree(parts, one, wish))) result.push(wish)
    } else if (agree(parts, was, wish)) tell?.(t('merge.isGone', { what: nameOf(was) }))
    else if (await keepsMine(t('merge.gone', { what: nameOf(wish) }))) result.push({ ...wish, id: undefined })
  }
  return result
}

/** Applies what was ticked and unticked here to the choice that is stored now. `label` says what is chosen. */
export function mergedChoice<T>({ base, mine, now, tell }: Three<Iterable<T>>, label?: TextKey): T[] {
  const [before, chosen, stored] = [new Set(base), new Set(mine), new Set(now)]
  const kept = [...stored].filter((one) => chosen.has(one) || !before.has(one))
  const more = kept.filter((one) => !chosen.has(one)).length
  const fewer = [...before].filter((one) => chosen.has(one) && !stored.has(one)).length
  const theirs = listed([
    ...(more ? [t('merge.isNew', { what: more })] : []),
    ...(fewer ? [t('merge.isGone', { what: fewer })] : []),
  ])
  if (theirs && label) tell?.(t('merge.now', { what: t(label), theirs }))
  return [...new Set([...kept, ...[...chosen].filter((one) => !before.has(one))])]
}
