import { ref } from 'vue'
import { t } from '@/locale'
import { toastOnce, toast } from '@/shell/notices'
import { onHold } from '@/shell/page'
import { same } from '@/utils/same'
import type { Envelope } from './calls'
import { CallError, quietly } from './client'
import { tellChange } from './fresh'

/**
 * How a change ended: the cloud has carried it out; it has refused, or nothing of it was found there; or nobody knows.
 * The user has been told of the last two, and of their reason.
 */
export type Ending<T> = { ending: 'done'; data?: T } | { ending: 'refused'; answer?: Envelope } | { ending: 'unheard' }

interface Options<A extends unknown[], T> {
  /**
   * Looks whether the cloud has carried it out although no answer came, and gives what the answer would have been. Needed
   * where a second try would make a second record, or collide with the first. It may note that there is a record by now:
   * what has been changed since is then stored by the next `call`.
   */
  found?(...args: A): Promise<Envelope<T> | undefined>
  /** a second time it changes nothing more: without an answer it is sent again */
  again?: boolean
  /** it takes something away: what is gone already is done, and it can be sent again */
  removes?: boolean
  /** machines are told something by it */
  commands?: boolean
}

/** Somebody went away from a question on the way: nothing is sent. */
export class Undecided extends Error {}

const LOOKS = 3
const rest = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))

const NOT_THERE = 404

/**
 * Something that is changed in the cloud: one run at a time, which nobody leaves before it has ended. Whatever the end,
 * what is shown is asked for again. A call may ask and check first, each question to the cloud in a `quietly` of its own;
 * it gives nothing where it was not sent after all.
 */
export function useChange<A extends unknown[], T = unknown>(
  call: (...args: A) => Promise<Envelope<T> | undefined>,
  { found, again, removes, commands }: Options<A, T> = {},
) {
  const busy = ref(false)
  /** sent once without an answer */
  let doubtful: A | undefined
  onHold(() => busy.value)

  /** A refusal has its reason told, but for that of a `second` try: the first may have got through. Without an answer it throws. */
  async function heard(ask: () => Promise<Envelope<T> | undefined>, second = false): Promise<Ending<T>> {
    try {
      const answer = await quietly(ask)
      // a refusal that a call hands back is told by whoever asked for that
      if (!answer || answer.success === false) return { ending: 'refused', answer: answer as Envelope | undefined }
      return { ending: 'done', data: answer.data }
    } catch (error) {
      if (error instanceof Undecided) return { ending: 'refused' }
      if (!(error instanceof CallError) || !error.answer) throw error
      const { answer } = error
      const gone = Number(answer.errorCode) === NOT_THERE
      if (removes && gone) return { ending: 'done' }
      if (answer.errorMsg && (gone || !second)) toast(answer.errorMsg)
      return { ending: 'refused', answer: answer as Envelope }
    }
  }

  /** undefined: nobody can tell. That this try is refused says nothing of the one before, unless nothing is there. */
  async function look(args: A): Promise<Ending<T> | undefined> {
    try {
      const ended = await heard(() => (found ?? call)(...args), true)
      if (ended.ending === 'done') doubtful = undefined // else it may still be on its way
      const code = ended.ending === 'refused' && ended.answer?.errorCode
      return code && Number(code) !== NOT_THERE ? undefined : ended
    } catch (error) {
      if (!(error instanceof CallError)) throw error
      return undefined
    }
  }

  async function turn(args: A): Promise<Ending<T>> {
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
      const looks = found || again || removes
      if (found) doubtful = args
      for (let i = 0; looks && i < LOOKS; i++) {
        if (i) await rest(i * 1000)
        const ended = await look(args)
        if (!ended) continue
        if (ended.ending === 'refused' && !ended.answer) toastOnce(t('common.notDone'))
        return ended
      }
      toastOnce(t(looks ? 'common.unheard' : 'common.noAnswer'))
      return { ending: 'unheard' }
    }
  }

  /** A second tap meanwhile does nothing. */
  async function run(...args: A): Promise<Ending<T>> {
    if (busy.value) return { ending: 'refused' }
    busy.value = true
    try {
      return await turn(args)
    } finally {
      busy.value = false
      tellChange({ obeyed: commands })
    }
  }
  return { busy, run }
}
