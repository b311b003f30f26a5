import { t } from '@/locale'
import { dialogs, type Question } from '@/shell/dialogs'
import { loading, toast, toastOnce } from '@/shell/notices'
import { same } from '@/utils/same'
import type { Envelope } from './calls'
import { isGone, LOOK_LIMIT, Undecided, useChange, type Ending } from './change'
import { CallError, quietly } from './client'
import { tellChange } from './fresh'

/** The words by which people decide: what is done to which thing, and what that means. */
type Words = Question & { title: string }

/** For something that is deleted: `takes` says what goes with it, or what else it is known by. */
export const deletionOf = (name: string, ...takes: readonly (string | false | undefined)[]): Words => ({
  title: t('acting.delete', { name }),
  content: [...takes, t('acting.forGood')].filter(Boolean).join('\n'),
  cancelText: t('common.cancel'),
  confirmText: t('page.group.delete'),
})

/** What is done by a stored record: the app only names it, and the cloud knows what that means. */
interface Acting<R, A extends unknown[], T> {
  /** the record as it is stored now; nothing, or refused as not there, if it is gone */
  read(shown: R, ...how: A): Promise<R | undefined>
  say(record: R, ...how: A): Words | Promise<Words>
  send(record: R, ...how: A): Promise<Envelope<T> | undefined>
}

/** What somebody has agreed to. */
interface Wish<R> {
  record: R
  words: Words
  sent?: boolean
}

async function sure(question: Question, over?: AbortSignal) {
  if ((await dialogs.confirm(question, over)) !== 'confirm') throw new Undecided()
}

/** the record as it is stored now, undefined if it is gone */
async function look<R>(read: () => Promise<R | undefined>, shown: R): Promise<R | undefined> {
  try {
    return await quietly(read, LOOK_LIMIT)
  } catch (error) {
    if (!(error instanceof CallError) || !error.answer) throw error
    // a cloud that does not tell what is stored now must not stop anybody
    return isGone(error) ? undefined : shown
  }
}

/**
 * Sends it if the record still says what was agreed to; what others have made of it meanwhile is shown and asked about
 * first. Gives nothing if the record is gone.
 */
async function sendAgreed<R, A extends unknown[], T>(
  { read, say, send }: Acting<R, A, T>,
  wish: Wish<R>,
  how: A,
  over?: AbortSignal,
): Promise<{ answer?: Envelope<T> } | undefined> {
  for (;;) {
    const now = await look(() => read(wish.record, ...how), wish.record)
    const words = now && (await quietly(() => say(now, ...how)))
    const holds = same(words, wish.words)
    if (!holds) tellChange() // the page beneath is out of date
    if (!now || !words) return undefined
    Object.assign(wish, { record: now, words })
    if (holds) break
    await sure(
      { ...words, sudden: true, content: [t('acting.changed'), words.content].filter(Boolean).join('\n\n') },
      over,
    )
  }
  wish.sent = true
  return { answer: await quietly(() => send(wish.record, ...how)) }
}

/** Asks, then does it. For what runs outside all pages and tells by itself how it has ended. */
export async function actOnce<R, T>(acting: Acting<R, [], T>, shown: R, over: AbortSignal) {
  const words = await acting.say(shown)
  await sure({ ...words, sudden: true }, over)
  return sendAgreed(acting, { record: shown, words }, [], over)
}

interface Options {
  /** a question comes before it in any case; without it only what others have changed is asked about */
  asks?: boolean
  /** it commands machines: without an answer it is not sent again */
  commands?: boolean
  /** if the record is gone already, it is done */
  removes?: boolean
}

/**
 * Does something by a stored record (`act` in `api/endpoints`), just as the words on the screen say: if others have
 * changed these meanwhile, it asks anew.
 */
export function useActing<R, A extends unknown[] = [], T = unknown>(
  acting: Acting<R, A, T>,
  { asks, commands, removes }: Options = {},
) {
  const { busy, run } = useChange<[Wish<R>, A], T>(
    async (wish, how) => {
      try {
        const sent = await sendAgreed(acting, wish, how)
        if (sent) return sent.answer
        if (removes) return {}
        toast(t('acting.gone'))
      } catch (error) {
        if (removes && isGone(error)) return {}
        if (wish.sent || !(error instanceof CallError) || error.answer) throw error
        toastOnce(t('common.noAnswer')) // nothing was sent, so nobody has to wonder whether it was done
      }
      throw new Undecided()
    },
    { again: !commands, commands },
  )
  const waiting = <W>(work: Promise<W>) => (asks ? work.finally(loading()) : work)

  async function ask(record: R, how: A): Promise<Words | undefined> {
    try {
      const words = await waiting(quietly(async () => acting.say(record, ...how)))
      if (asks) await sure(words)
      return words
    } catch (error) {
      if (error instanceof CallError && !error.answer) toastOnce(t('common.noAnswer'))
      else if (!(error instanceof Undecided)) throw error
      return undefined
    }
  }
  return {
    busy,
    async run(shown: R, ...how: A): Promise<Ending<T>> {
      const words = await ask(shown, how)
      return words ? waiting(run({ record: shown, words }, how)) : { ending: 'refused' }
    },
  }
}

/**
 * The same for what can't be brought back afterwards (`remove` in `api/endpoints`). It always asks: the question names
 * the thing and what goes with it, and its button says the deed.
 */
export const useRemoving = <R, A extends unknown[] = [], T = unknown>(acting: Acting<R, A, T>) =>
  useActing(acting, { asks: true, removes: true })
