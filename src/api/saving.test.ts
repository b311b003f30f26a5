/*
 * Plays saving through against a small cloud in memory whose line can fail before or after a note
 * is stored. The tests fill a draft, call `begin` where it came from a stored note, change either
 * side and save. They then look at the returned id, at the stored notes and at what the user is
 * told or asked. Two shorter cases do the same for a choice and for a single value. Dialogs and
 * notices are shared state, and time is fake throughout.
 */
import { ref } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { openDialogs } from '@/shell/dialogs'
import { notices, toast } from '@/shell/notices'
import { CallError } from './client'
import { arrived, merged, type Part } from './merge'
import { useChoice, useSaving, useValue } from './saving'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

interface Note {
  id?: number
  name: string
  text: string
  /**
   * Belongs to no part below, so a comparison of the parts alone does not notice a change of it.
   */
  colour?: string
}
const parts: Part<Note>[] = [
  { of: ['name'], label: 'common.date', say: ({ name }) => name },
  { of: ['text'], label: 'common.date', say: ({ text }) => text },
]

/** A cloud of notes, on a line that can break before or after it has done something. */
function begun(...stored: Note[]) {
  /** `breaks`: only the next change is lost on its way */
  const line = { loses: false, down: false, refuses: false, breaks: false }
  // Comes after the work is done: a line that is down loses the answer, not what was stored before
  // it.
  const heard = <T>(answer: T) => {
    if (line.down) throw new CallError('no answer')
    return answer
  }
  const draft = ref<Note>({ name: '', text: '' })
  const saving = useSaving(draft, {
    async read(id) {
      // A refusal carries an answer of the cloud, unlike a lost call, which has none.
      if (line.refuses) throw new CallError('not now', { success: false, errorCode: 400 })
      // Gives undefined for a note that has been deleted, without an error.
      return heard(stored.find((one) => one.id === id))
    },
    beside: async () => heard(stored.map(({ id, name }) => ({ id: id!, name }))),
    merge: (drafts) => merged(parts, drafts),
    agree: (mine, now, base) => arrived(parts, { base, mine, now }),
    check: async (one) => one,
    async send(one) {
      // Lost before anything is stored. `breaks` is used up at once, so the reads that follow get
      // through, while `down` stays until a test clears it.
      const lost = line.down || line.breaks
      line.breaks = false
      if (lost) throw new CallError('no answer')
      // A note without an id gets the number of notes plus one: with just note 7 left, the next is
      // 2.
      const id = one.id ?? stored.length + 1
      const at = stored.findIndex((old) => old.id === id)
      // Replaces the note with this id in its place, or appends it if there is none.
      stored.splice(at < 0 ? stored.length : at, 1, { ...one, id })
      // With `loses` the note is stored first and the line goes down then, so this answer and
      // later reads fail.
      line.down = line.loses
      return heard(id)
    },
  })
  async function save() {
    const saved = saving.save()
    // Time is fake, so a save that waits for a timer would hang if it were awaited straight away.
    await vi.advanceTimersByTimeAsync(10_000)
    return saved
  }
  return { line, draft, saving, save, stored }
}

it.each([
  ['is changed after that', 'Later', 'Later'],
  ['is sent again as it was', 'First', 'First'],
])('makes one record where the answer is lost and the draft %s', async (_, text, now) => {
  const { line, draft, save, stored } = begun({ id: 1, name: 'Night', text: 'of a colleague' })
  // The colleague's note has the same name, so the name alone does not show which record is the
  // own one.
  draft.value = { name: 'Night', text: 'First' }
  line.loses = true
  expect(await save()).toBeUndefined() // nobody can look either
  // Both have to be reset: with `loses` left on, the next send would take the line down again.
  line.loses = line.down = false
  draft.value = { ...draft.value, text }
  expect(await save()).toBe(2)
  expect(stored.map((one) => one.text)).toEqual(['of a colleague', now])
})

it('stores what never arrived once, and only then', async () => {
  const { line, draft, save, stored } = begun()
  draft.value = { name: 'Night', text: '' }
  line.down = true
  expect(await save()).toBeUndefined()
  line.down = false
  // The entries are evaluated in order, so the two lengths are those before and after the save.
  expect([stored.length, await save(), stored.length]).toEqual([0, 1, 1])
})

it('does not call saved what never arrived, even if it belongs to no part of the record', async () => {
  const { line, draft, saving, save, stored } = begun({ id: 1, name: 'Night', text: '', colour: 'red' })
  draft.value = { ...stored[0]! }
  // `begin` has to follow the filling of the draft: changes count from what it holds at this
  // moment.
  saving.begin()
  draft.value = { ...draft.value, colour: 'blue' }
  // The send is lost but the cloud can still be read. Name and text agree with what is stored, so
  // the red `colour` alone shows that nothing arrived.
  line.breaks = true
  expect(await save()).toBeUndefined()
  expect([await save(), stored[0]!.colour]).toEqual([1, 'blue'])
})

it('leaves alone what others have changed meanwhile', async () => {
  const { draft, saving, save, stored } = begun({ id: 1, name: 'Night', text: 'old' })
  draft.value = { ...stored[0]! }
  saving.begin()
  expect(saving.changed()).toBe(false)
  draft.value = { ...draft.value, name: 'Evening' }
  stored[0] = { id: 1, name: 'Night', text: 'theirs' }
  notices.toast = undefined
  const saved = saving.save()
  await vi.advanceTimersByTimeAsync(100)
  // Stands for the page's own message, shown while the save is under way. The news about others is
  // joined to it as a second line instead of replacing it.
  toast('Saved')
  expect(await saved).toBe(1)
  expect(stored).toEqual([{ id: 1, name: 'Evening', text: 'theirs' }])
  expect(notices.toast).toMatchObject({ text: 'Saved\nmerge.others' })
  await vi.advanceTimersByTimeAsync(10_000)
  draft.value = { ...draft.value, name: 'Night' }
  await save()
  expect(notices.toast, 'nothing else has changed').toBeUndefined()
})

it('stores a change also where the cloud refuses to say what is stored', async () => {
  const { line, draft, saving, save, stored } = begun({ id: 1, name: 'Night', text: 'old' })
  draft.value = { ...stored[0]! }
  saving.begin()
  draft.value = { ...draft.value, text: 'new' }
  // Just reading is refused. Sending works, so the draft is stored without a comparison.
  line.refuses = true
  expect([await save(), stored[0]!.text]).toEqual([1, 'new'])
})

// Closing the dialog ends like cancelling: no id, and nothing is stored.
it.each([
  ['confirm', 2, [{ id: 2, name: 'Evening', text: 'old' }]],
  ['cancel', undefined, []],
  ['closed', undefined, []],
] as const)('asks whether a record that others have deleted is kept as a new one: %s', async (answer, id, left) => {
  const { draft, saving, save, stored } = begun(
    { id: 1, name: 'Night', text: 'old' },
    { id: 7, name: 'Noon', text: '' },
  )
  draft.value = { ...stored[0]!, name: 'Evening' }
  saving.begin()
  stored.shift()
  const saved = save()
  await vi.waitFor(() => expect(openDialogs).toHaveLength(1))
  openDialogs[0]!.answer(answer)
  expect([await saved, saving.made.value]).toEqual([id, id !== undefined])
  expect(stored.filter((one) => one.id !== 7)).toEqual(left)
})

it('changes a stored choice only by what was ticked and unticked here', async () => {
  let stored = ['a', 'b', 'c']
  const chosen = ref<ReadonlySet<string>>(new Set(stored))
  const saving = useChoice('common.date', chosen, {
    read: async () => stored,
    send: async (all) => (stored = [...all]),
  })
  chosen.value = new Set(['a', 'b', 'd'])
  stored = ['b', 'c', 'e']
  // `changed` is asked on both sides of the save: once it is through, the choice counts as
  // unchanged.
  expect([saving.changed(), await saving.save(), saving.changed()]).toEqual([true, true, false])
  // a was removed by others and c was unticked here, so neither is left; e came from others and d
  // from here.
  expect(stored).toEqual(['b', 'e', 'd'])
})

it.each([
  ['is gone', undefined, 'gone', []],
  ['is still there', 'Hall', true, ['Lobby']],
])('gives a name to what %s', async (_, stored, ending, sent) => {
  const names: string[] = []
  const { save } = useValue('common.date', { read: async () => stored, send: async (name) => names.push(name) })
  // Where nothing is stored any more, the result is 'gone' and no name is sent. In the other row
  // 'Hall' is still what is stored, so 'Lobby' goes out.
  expect([await save('Lobby', 'Hall'), names]).toEqual([ending, sent])
})
