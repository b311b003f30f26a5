/*
 * Runs `useEdits` against a mocked call whose promise the test settles through `answer`, so that a
 * sheet can be closed and opened for another row while an estimate is still pending.
 */
import { expect, it, vi } from 'vitest'
import { reactive } from 'vue'
import { fromTimes } from '@/features/energy/suggestions'
import { useEdits } from './edits'

let answer: (saving: number) => void
vi.mock('@/api/client', () => ({
  api: { postModifyTimeOrDevice: () => new Promise((done) => (answer = (data) => done({ data }))) },
}))

it('leaves a suggestion as it was when its sheet was closed before the cloud had answered', async () => {
  const unit = { id: 'a', nid: 'a', sn: 's', name: 'Room' }
  const advice = { id: '7', offIndoorList: [unit], offSave: 12 }
  const rows = reactive(fromTimes(['21:00:00', '22:00:00'].map((offTime) => ({ ...advice, offTime }))))
  const { edit, setAt, opens } = useEdits(() => undefined)
  const open = opens('at', 'off')

  edit(rows[0]!, 'at')
  const change = setAt('19:00')
  open.value = false
  // `open` is true again from here on, so the late 99 is rejected only because `edited` no longer
  // holds the object that the first change had captured.
  edit(rows[1]!, 'at')
  answer(99)
  await change
  expect(rows.map(({ at, saving }) => [at, saving])).toEqual([
    ['21:00', 12],
    ['22:00', 12],
  ])
  expect(open.value).toBe(true)

  const next = setAt('20:00')
  answer(50)
  await next
  expect(rows[1]).toMatchObject({ at: '20:00', saving: 50 })
  expect(open.value).toBe(false)
})
