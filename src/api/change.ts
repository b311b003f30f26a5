import { inject, hasInjectionContext, onScopeDispose, ref } from 'vue'
import { t } from '@/locale'
import { parkedToast, toast } from '@/shell/notices'
import { pageKey } from '@/shell/page'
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
  /** machines are told something by it */
  commands?: boolean
}

const LOOKS = 3
const rest = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))

/**
 * Something that is changed in the cloud: one run at a time, which nobody leaves before it has ended. Whatever the end,
 * what is shown is asked for again.
 */
export function useChange<A extends unknown[], T = unknown>(
  call: (...args: A) => Promise<Envelope<T>>,
  { found, commands }: Options<A, T> = {},
) {
  const busy = ref(false)
  /** sent once without an answer */
  let doubtful: A | undefined

  const holds = (hasInjectionContext() ? inject(pageKey, undefined) : undefined)?.hooks.hold
  const hold = () => busy.value
  holds?.push(hold)
  if (holds) onScopeDispose(() => holds.splice(holds.indexOf(hold), 1))

  /** undefined: the cloud cannot be reached to look */
  async function look(args: A): Promise<Ending<T> | undefined> {
    try {
      const answer = await quietly(() => found!(...args))
      if (answer) doubtful = undefined // else it may still be on its way
      return answer ? { ending: 'done', data: answer.data } : { ending: 'refused' }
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
      const { data } = await (found ? quietly(() => call(...args)) : call(...args))
      return { ending: 'done', data }
    } catch (error) {
      if (!(error instanceof CallError)) throw error
      if (error.answer) {
        if (found && error.answer.errorMsg) toast(error.answer.errorMsg)
        return { ending: 'refused', answer: error.answer }
      }
      if (!found) return { ending: 'unheard' }
      doubtful = args
      for (let i = 0; i < LOOKS; i++) {
        if (i) await rest(i * 1000)
        const ended = await look(args)
        if (!ended) continue
        if (ended.ending === 'refused') parkedToast(t('common.notDone'))
        return ended
      }
      toast(t('common.unheard'))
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
