import type { Deed } from '../actors/keeper'
import { between, idsIn, type Records } from '../reading/records'

/** What was told as done is done, what was told as not done is not, and nothing else has changed. */
export function asTold({ text, sets, makes, ends, told }: Deed, before: Records, after: Records): string | undefined {
  const [sort = ''] = makes ? [makes.sort] : (ends?.split(' ') ?? [])
  const old = idsIn(before, sort)
  const made = makes ? idsIn(after, sort).filter((id) => !old.includes(id)) : []
  // others switch machines at any time, so their power counts only where this change is about it
  const changed = between(before, after).filter((fact) => sets?.has(fact) || !fact.endsWith(' power'))
  const meant = (fact: string) =>
    (sets?.has(fact) && after.get(fact) === sets.get(fact)) ||
    (ends && fact.startsWith(`${ends} `)) ||
    (made.length === 1 && fact.startsWith(`${sort} ${made[0]} `))
  const say = (fact: string) => `${fact} is ${after.get(fact)} instead of ${before.get(fact)}`

  const other = changed.find((fact) => !meant(fact))
  if (other) return `To "${text}" belongs something else: ${say(other)}`
  const isDone = sets
    ? [...sets].every(([fact, value]) => after.get(fact) === value)
    : makes
      ? after.get(`${sort} ${made[0]} name`) === JSON.stringify(makes.name)
      : !idsIn(after, sort).some((id) => ends === `${sort} ${id}`)
  if (told === 'done' && !isDone) return `"${text}" was told as done, and is not`
  if (told === 'not done' && changed[0]) return `"${text}" was told as not done, and is: ${say(changed[0])}`
  return undefined
}
