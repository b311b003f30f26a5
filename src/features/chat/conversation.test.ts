/*
 * Follows a conversation from question to typed answer on fake time, with `answerTo` mocked so
 * that each test decides how the service replies. Moving the clock shows the bubbles halfway
 * through the typing, and running all timers shows how they end.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { answerTo } from './answer'
import { useConversation } from './conversation'

vi.mock('./answer')
beforeEach(() => vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

const start = () => effectScope().run(useConversation)!
/**
 * Skips the first bubble, which is there before anything is asked.
 */
const said = ({ bubbles }: ReturnType<typeof start>) => bubbles.slice(1).map(({ text }) => text)

test('an answer is typed out, and the next question goes on from it', async () => {
  vi.mocked(answerTo).mockResolvedValue({ answer: 'Yes 👍', conversation: 'c1' })
  const talk = start()
  void talk.ask('Well?')
  // Typing starts after 500 ms and adds a character every 50 ms, so two characters stand at 600
  // ms.
  await vi.advanceTimersByTimeAsync(500 + 2 * 50)
  expect(said(talk)).toEqual(['Well?', 'Ye'])
  // A question asked while an answer is being typed is dropped and leaves no bubble.
  void talk.ask('Too early')
  await vi.runAllTimersAsync()
  expect(said(talk)).toEqual(['Well?', 'Yes 👍'])
  expect(talk.answering.value).toBe(false)
  void talk.ask('And?', 'f1')
  await vi.runAllTimersAsync()
  // "c1" came with the first answer and is passed on to continue the same conversation.
  expect(answerTo).toHaveBeenLastCalledWith('And?', 'c1', 'f1', expect.anything())
})

test.each([
  [100, '...'], // before it was sent
  [650, 'Yes...'],
])('stopped after %i ms it reads %s and nothing follows', async (time, text) => {
  vi.mocked(answerTo).mockResolvedValue({ answer: 'Yes, of course', conversation: 'c1' })
  const talk = start()
  void talk.ask('Well?')
  await vi.advanceTimersByTimeAsync(time)
  // At 650 ms three characters are typed, (650 - 500) / 50, hence "Yes..."; at 100 ms there are
  // none yet.
  talk.stop()
  await vi.runAllTimersAsync()
  expect(said(talk)).toEqual(['Well?', text])
  expect(talk.busy.value).toBe(false)
})

test('an answer that breaks off says so and lets the user ask again', async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  vi.mocked(answerTo).mockRejectedValue(new Error('broke off'))
  const talk = start()
  void talk.ask('Well?')
  await vi.runAllTimersAsync()
  // Index 2 is the answer, after the opening bubble and the question.
  expect(talk.bubbles[2]).toMatchObject({ failed: true, ended: true })
  expect(talk.busy.value).toBe(false)
})
