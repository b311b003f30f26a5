/*
 * Drives the card with a fake clock and a `fetch` that holds back the answer to a command, so that
 * clicks can fall before, during and after a call.
 */
import { mount } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import JointWater from './JointWater.vue'

afterEach(() => void vi.useRealTimers())

test('what is set while a command is on its way is collected too, and sent once', async () => {
  vi.useFakeTimers()
  const sent: string[] = []
  let answer = () => {}
  vi.stubGlobal('fetch', async (url: string, { body }: { body: string }) => {
    const { controls } = JSON.parse(body)
    // A request without `controls` is a read; it starts the card at 55.
    if (!controls) return Response.json({ data: [{ name: 'T5s', value: '55' }] })
    sent.push(controls[0].value)
    await new Promise<void>((resolve) => (answer = resolve))
    return Response.json({ success: true })
  })
  const card = mount(JointWater, { props: { nid: 'n1' } })
  await vi.advanceTimersByTimeAsync(10)
  const warmer = () => card.findAll('.step')[1]!.trigger('click')
  await warmer()
  await vi.advanceTimersByTimeAsync(1000)
  await warmer()
  answer()
  await vi.advanceTimersByTimeAsync(500)
  // The click during the call made 57 and this one makes 58. Only 58 may go out, so 57 must still
  // be waiting after half a second.
  await warmer()
  await vi.advanceTimersByTimeAsync(2000)
  expect(sent).toEqual(['56', '58'])
})
