import { ref } from 'vue'
import { t } from '@/locale'
import { toastOnce, toast } from '@/shell/notices'
import { onHold } from '@/shell/page'
import { same } from '@/utils/same'
import type { Envelope } from './calls'
import { CallError, quietly } from './client'
import { tellChange } from './fresh'

/**
 * How a change ended. "done": the cloud has carried it out. "refused": it has not. "unheard": no answer came, and
 * nobody can tell. The user has been told of the last two.
 */
export type Ending<T> = { ending: 'done'; data?: T } | { ending: 'refused'; answer?: Envelope } | { ending: 'unheard' }

interface Options<A extends unknown[], T> {
  /**
   * Finds out whether the cloud has carried the change out although no answer came, and gives what the answer would
   * have been. Needed where a second try would make a second record or collide with the first. It can keep the id of
   * the record that it finds, so that the next `call` changes that one.
   */
  found?(...args: A): Promise<Envelope<T> | undefined>
  /** sending it twice does no harm: without an answer it is sent again */
  again?: boolean
  /** it commands machines, which take a moment to obey */
  commands?: boolean
}

/** For steps that build on a change: gives its answer, or throws if it is not done. The user has been told why. */
export function needed<T>(ended: Ending<T>): T | undefined {
  if (ended.ending === 'done') return ended.data
  throw new CallError(`a change is ${ended.ending}`, ended.ending === 'refused' ? ended.answer : undefined)
}

/** Thrown when the user closes a question without an answer: nothing is sent. */
export class Undecided extends Error {}

/** For what a change only asks for the user's comfort: nothing if the cloud refuses to say, which must stop no change. */
export function unlessRefused(error: unknown): undefined {
  if (!(error instanceof CallError) || !error.answer) throw error
}
/** Thrown by `found` when the cloud does not tell: then the next try is sent. */
export class Untold extends CallError {
  constructor() {
    super('the cloud does not tell how it ended', { success: false, errorCode: 400 })
  }
}

/**
 * Finds the records that a change has made although its answer was lost: those that were not in the list before. Where
 * the cloud refuses the list, the change is made all the same.
 */
export function newcomers<R extends { id: string | number }>(list: () => Promise<readonly R[]>) {
  const ids = async () => new Set((await quietly(list)).map(({ id }) => String(id)))
  /** missing while nothing was sent */
  let before: ReadonlySet<string> | 'untold' | undefined
  return {
    /** to be awaited before the change is sent */
    async count() {
      before = (await ids().catch(unlessRefused)) ?? 'untold'
    },
    async since(): Promise<R[]> {
      if (before === 'untold') throw new Untold()
      const old = before
      return old ? (await quietly(list)).filter(({ id }) => !old.has(String(id))) : []
    },
  }
}

const LOOKS = 3
/** ms after which a look is given up: somebody may wait for it, and the line was bad already */
export const LOOK_LIMIT = 10_000
const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))

const NOT_THERE = 404
export const saysGone = (answer?: Envelope) => Number(answer?.errorCode) === NOT_THERE
/** Whether the cloud has refused because there is no such record. */
export const isGone = (error: unknown) => error instanceof CallError && saysGone(error.answer)

/**
 * Changes something in the cloud: one run at a time, and nobody can go back before it has ended, unless that takes too
 * long. After that everything shown is asked for again. `call` may ask the user or the cloud first, with a `quietly`
 * around each call of its own; it gives undefined if it has sent nothing.
 */
export function useChange<A extends unknown[], T = unknown>(
  call: (...args: A) => Promise<Envelope<T> | undefined>,
  { found, again, commands }: Options<A, T> = {},
) {
  const busy = ref(false)
  /** the arguments of a run that got no answer */
  let doubtful: A | undefined
  const wasLeft = onHold(() => busy.value)

  /**
   * Awaits the answer and shows the reason of a refusal, but not that of a `second` try: the first may have got
   * through. Throws if no answer comes.
   */
  async function heard(ask: () => Promise<Envelope<T> | undefined>, second = false): Promise<Ending<T>> {
    try {
      const answer = await quietly(ask, second ? LOOK_LIMIT : undefined)
      // `call` used `passRefused`: then it tells the user itself
      if (!answer || answer.success === false) return { ending: 'refused', answer: answer as Envelope | undefined }
      return { ending: 'done', data: answer.data }
    } catch (error) {
      if (error instanceof Undecided) return { ending: 'refused' }
      if (!(error instanceof CallError) || !error.answer) throw error
      const { answer } = error
      // what was only looked up for the change may be refused without words
      if (isGone(error) || !second) toast(answer.errorMsg || t('common.refused'))
      return { ending: 'refused', answer: answer as Envelope }
    }
  }

  /**
   * Finds out how a run without an answer has ended; undefined if nobody can tell. That a second try is refused says
   * nothing of the first, unless the record is not there.
   */
  async function look(args: A): Promise<Ending<T> | undefined> {
    try {
      const ended = await heard(() => (found ?? call)(...args), true)
      if (ended.ending === 'done') doubtful = undefined // else the first try may still arrive
      const code = ended.ending === 'refused' && ended.answer?.errorCode
      if (code && found) doubtful = undefined // the cloud never tells: the next try has to be sent
      return code && Number(code) !== NOT_THERE ? undefined : ended
    } catch (error) {
      if (!(error instanceof CallError)) throw error
      return undefined
    }
  }

  async function attempt(args: A): Promise<Ending<T>> {
    if (doubtful) {
      const before = doubtful
      const ended = await look(before)
      if (!ended) {
        toast(t('common.unheard'))
        return { ending: 'unheard' }
      }
      if (ended.ending === 'done' && same(before, args)) return ended
    }
    try {
      return await heard(() => call(...args))
    } catch (error) {
      if (!(error instanceof CallError)) throw error
      const looks = found || again
      if (found) doubtful = args
      for (let i = 0; looks && i < LOOKS; i++) {
        if (i) await wait(i * 1000)
        const ended = await look(args)
        if (!ended) continue
        if (ended.ending === 'refused' && !ended.answer) toastOnce(t('common.notDone'))
        return ended
      }
      toastOnce(t('common.unheard'))
      return { ending: 'unheard' }
    }
  }

  const underWay: A[] = []
  let last: Promise<unknown> = Promise.resolve()
  /**
   * A second run before the first has ended does nothing. Where sending twice does no harm it waits for its turn, unless
   * it is the same once more: so switches can be tapped in a row.
   */
  async function run(...args: A): Promise<Ending<T>> {
    if (busy.value && (!again || underWay.some((one) => same(one, args)))) return { ending: 'refused' }
    busy.value = true
    underWay.push(args)
    try {
      const ending = underWay.length > 1 ? last.then(() => attempt(args)) : attempt(args)
      last = ending.catch(() => undefined)
      const ended = await ending
      // a page that was left must not lead anywhere any more
      return wasLeft() ? { ending: 'refused' } : ended
    } finally {
      underWay.splice(underWay.indexOf(args), 1)
      busy.value = underWay.length > 0
      if (!busy.value) tellChange({ obeyed: commands })
    }
  }
  return { busy, run }
}
