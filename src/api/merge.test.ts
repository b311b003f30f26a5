/*
 * Feeds the merging with one fixed base and with what two sides have made of it. A table row holds
 * the draft from here, what is stored by now and what has to come out. The first table gets by
 * without a dialog and also collects what is told; the second answers the one dialog that each row
 * opens. Single records and plain choices follow with cases of their own.
 */
import { expect, it, vi } from 'vitest'
import { openDialogs } from '@/shell/dialogs'
import { merged, mergedChoice, mergedList, type Part } from './merge'

interface Command {
  id?: string
  at: string
  on: boolean
  temp?: number
}
/**
 * `on` and `temp` form one part: whoever wins it gives both fields, so a temperature is not mixed
 * with the other side's switch.
 */
const parts: Part<Command>[] = [
  { of: ['at'], label: 'common.hour', say: ({ at }) => at },
  { of: ['on', 'temp'], label: 'common.date', say: ({ on, temp }) => `${on} ${temp}` },
]
const [a, b] = [
  { id: 'a', at: '08:00', on: true, temp: 22 },
  { id: 'b', at: '18:00', on: false },
]
const list = (mine: Command[], now: Command[], tell?: (change: string) => void) =>
  mergedList(parts, { base: [a, b], mine, now, tell }, ({ at }) => at)

// The told texts are compared as bare keys. A new command has no id, so the one stored as 'c' at
// 09:00 is recognised because its parts agree. Stored commands come first in the result, own new
// ones after them.
it.each<[what: string, mine: Command[], now: Command[], saved: Command[], told: string[]]>([
  [
    'each has changed another part',
    [{ ...a, at: '07:00' }, b],
    [{ ...a, temp: 24 }, b],
    [{ ...a, at: '07:00', temp: 24 }, b],
    ['merge.now'],
  ],
  [
    'one has switched off what the other did not touch',
    [a, b],
    [{ ...a, on: false }, b],
    [{ ...a, on: false }, b],
    ['merge.now'],
  ],
  [
    'both have changed the same alike',
    [{ ...a, at: '07:00' }, b],
    [{ ...a, at: '07:00' }, b],
    [{ ...a, at: '07:00' }, b],
    [],
  ],
  [
    'both have added one',
    [a, b, { at: '09:00', on: true }],
    [a, b, { id: 'c', at: '10:00', on: true }],
    [a, b, { id: 'c', at: '10:00', on: true }, { at: '09:00', on: true }],
    ['merge.isNew'],
  ],
  [
    'the own new one was stored without an answer',
    [a, b, { at: '09:00', on: true }],
    [a, b, { id: 'c', at: '09:00', on: true }],
    [a, b, { id: 'c', at: '09:00', on: true }],
    [],
  ],
  ['each has removed one', [a], [b], [], ['merge.isGone']],
])('asks nothing where %s, and tells what comes from others', async (_, mine, now, saved, told) => {
  const heard: string[] = []
  expect([await list(mine, now, (change) => heard.push(change)), heard]).toEqual([saved, told])
})

// In the fifth row the kept command loses its id, to be stored as a new one, and stands behind b.
it.each<[answer: 'confirm' | 'cancel', mine: Command[], now: Command[], saved: Command[]]>([
  ['confirm', [{ ...a, temp: 20 }, b], [{ ...a, temp: 24 }, b], [{ ...a, temp: 20 }, b]],
  ['cancel', [{ ...a, temp: 20 }, b], [{ ...a, temp: 24 }, b], [{ ...a, temp: 24 }, b]],
  ['confirm', [b], [{ ...a, temp: 24 }, b], [b]],
  ['cancel', [b], [{ ...a, temp: 24 }, b], [{ ...a, temp: 24 }, b]],
  ['confirm', [{ ...a, temp: 20 }, b], [b], [b, { ...a, id: undefined, temp: 20 }]],
  ['cancel', [{ ...a, temp: 20 }, b], [b], [b]],
])('asks whose change stays where both touched the same: %s', async (answer, mine, now, saved) => {
  const result = list(mine, now)
  // The question may open later than the call: in the fifth row b is merged and awaited first.
  await vi.waitFor(() => expect(openDialogs).toHaveLength(1))
  openDialogs[0]!.answer(answer)
  expect(await result).toEqual(saved)
})

// Just `at` is named here. `temp` went from 22 to 20 in the draft and is taken from it; `on` is
// unchanged there, so the stored false stays.
it('stores a field that no part names for whoever has changed it', async () => {
  const named = parts.slice(0, 1)
  expect(await merged(named, { base: a, mine: { ...a, temp: 20 }, now: { ...a, on: false } })).toEqual({
    ...a,
    temp: 20,
    on: false,
  })
})

it('saves nothing when the question is left', async () => {
  const result = merged(parts, { base: a, mine: { ...a, at: '07:00' }, now: { ...a, at: '09:00' } })
  // 'closed' is neither of the two answers: it throws, so the caller gets no record that it could
  // store.
  openDialogs[0]!.answer('closed')
  await expect(result).rejects.toThrow()
})

// 1 was let go by others and 3 was unticked here, so both drop out. 5 came from others and 4 from
// here, which is put last.
it('keeps what others have chosen and let go', () =>
  expect(mergedChoice({ base: [1, 2, 3], mine: [1, 2, 4], now: [2, 3, 5] })).toEqual([2, 5, 4]))
