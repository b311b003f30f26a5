/*
 * Runs the two hooks against a small cloud held in memory, with faked time, and checks how an
 * action ends, what it asks and what is really sent. Each test gets its own cloud from `begun`,
 * changes its note or queues failures for the next looks, and then taps. The open dialogs and the
 * toast are shared by all tests.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { allTexts, t } from '@/locale'
import { openDialogs } from '@/shell/dialogs'
import { notices } from '@/shell/notices'
import { useActing, useRemoving } from './acting'
import { CallError } from './client'

beforeEach(async () => {
  await allTexts()
  vi.useFakeTimers()
})
afterEach(() => void vi.useRealTimers())

interface Note {
  id: number
  text: string
}
const refused = (errorCode: number) => new CallError('refused', { success: false, errorCode, errorMsg: 'Not now' })

/** A note of a cloud that others use too, on a line that can break before or after it has done something. */
function begun(use: typeof useActing | typeof useRemoving) {
  // Each read takes one entry from `looks`: an error is thrown, while `undefined` or an empty
  // queue gives the stored note.
  const cloud = { note: { id: 1, text: 'one room' } as Note | undefined, looks: [] as (CallError | undefined)[] }
  const sent: string[] = []
  let loses = false
  const { run } = use<Note>({
    async read() {
      const trouble = cloud.looks.shift()
      if (trouble) throw trouble
      return cloud.note
    },
    say: ({ text }) => ({ title: 'Do it?', content: text, cancelText: 'No', confirmText: 'Do it' }),
    async send() {
      // Notes the text stored at this moment, not the record passed in, so `sent` shows what the
      // deed really met.
      sent.push(cloud.note!.text)
      if (use === useRemoving) cloud.note = undefined
      // The deed is done before the answer is lost, so a removed note is already gone when this
      // throws.
      if (loses) throw new CallError('no answer')
      return {}
    },
  })
  return {
    cloud,
    sent,
    loseAnswers: () => (loses = true),
    /** taps; `answer` is asked what to say to each question */
    async tap(answer: (question: string, which: number) => 'confirm' | 'cancel' = () => 'confirm') {
      const questions: string[] = []
      let ended: string | undefined
      // Not awaited, because it can only go on while the loop below moves the clock and answers
      // its questions.
      void run({ id: 1, text: 'one room' }).then(({ ending }) => (ended = ending))
      // At most 200 steps of 100 ms, 20 seconds of faked time; a run that is still open then
      // leaves `ended` undefined.
      for (let i = 0; i < 200 && !ended; i++) {
        await vi.advanceTimersByTimeAsync(100)
        const [open] = openDialogs
        if (!open) continue
        questions.push(open.content!)
        open.answer(answer(open.content!, questions.length))
      }
      return { ended, questions, said: notices.toast?.text }
    },
  }
}

test('what says the same as on the screen is done at once; what others have changed is asked about first', async () => {
  const { cloud, sent, tap } = begun(useActing)
  expect(await tap()).toMatchObject({ ended: 'done', questions: [] })
  cloud.note = { id: 1, text: '20 rooms' }
  const changed = expect.stringMatching(/meanwhile[^]*20 rooms/)
  expect(await tap(() => 'cancel')).toMatchObject({ ended: 'refused', questions: [changed] })
  expect(sent).toEqual(['one room'])
  expect(await tap()).toMatchObject({ ended: 'done', questions: [changed] })
  expect(sent).toEqual(['one room', '20 rooms'])
})

test('what changes while its question is open is asked about again, as often as it takes', async () => {
  const { cloud, sent, tap } = begun(useRemoving)
  // The first answer changes the note to 20 rooms, the second to 40, and the third leaves it, so
  // only then do the words hold and it is sent.
  const { questions } = await tap((_, which) => {
    if (which < 3) cloud.note = { id: 1, text: `${which * 20} rooms` }
    return 'confirm'
  })
  expect(questions.map((one) => one.split('\n').at(-1))).toEqual(['one room', '20 rooms', '40 rooms'])
  expect(sent).toEqual(['40 rooms'])
})

test.each([
  ['without an answer', new CallError('no answer'), 'refused', 0, 'common.noAnswer'],
  ['that the cloud refuses', refused(400), 'done', 1, undefined],
  ['that finds nothing any more', refused(404), 'refused', 0, 'acting.gone'],
] as const)('after a look %s it is %s', async (_, trouble, ending, many, said) => {
  const { cloud, sent, tap } = begun(useActing)
  // A toast left by an earlier test would otherwise count as `said`.
  notices.toast = undefined
  cloud.looks = [trouble]
  expect(await tap()).toEqual({ ended: ending, questions: [], said: said && t(said) })
  expect(sent).toHaveLength(many)
})

test.each([
  ['this phone, though its answer was lost', true],
  ['somebody else', false],
])('what was deleted by %s is gone', async (_, own) => {
  const { cloud, sent, tap, loseAnswers } = begun(useRemoving)
  if (own) loseAnswers()
  else cloud.note = undefined
  expect(await tap()).toMatchObject({ ended: 'done', questions: ['one room'] })
  expect(sent).toHaveLength(own ? 1 : 0)
})
