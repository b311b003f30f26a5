import { nextTick, reactive } from 'vue'
import { expect, test, vi } from 'vitest'
import { unitsTold } from '@/store/units'
import { useSelection } from './selection'

interface Unit {
  nid: string
  ok: boolean
}
const units: Unit[] = Array.from({ length: 137 }, (_, i) => ({ nid: String(i), ok: i % 10 !== 0 }))
const listOf = (rows: readonly Unit[], state = 'noMore') => reactive({ rows, state, stale: false, filter: {} })

test('after "select all" an untick leaves every other match chosen, loaded or not', async () => {
  const list = listOf(units.slice(0, 40), 'more')
  const chosen = useSelection<Unit>({ selectable: (unit) => unit.ok, matches: async () => units, list })
  await chosen.selectAll()
  expect([chosen.count, chosen.all]).toEqual([123, true])
  chosen.toggle(units[1]!)
  chosen.toggle(units[2]!)
  chosen.toggle(units[10]!) // cannot be chosen
  expect([chosen.count, chosen.all, chosen.has('1'), chosen.has('136')]).toEqual([121, false, false, true])
})

test('whoever ticks all one by one has chosen all', () => {
  const list = listOf(units.slice(0, 4), 'more')
  const chosen = useSelection<Unit>({ selectable: (unit) => unit.ok, matches: async () => units, list })
  for (const unit of list.rows) chosen.toggle(unit)
  expect([chosen.count, chosen.all], 'more may come').toEqual([3, false])
  list.state = 'noMore'
  expect([chosen.all, chosen.whole], 'these, and not whichever match').toEqual([true, false])
  chosen.toggle(units[1]!)
  expect(chosen.all).toBe(false)
})

test('a change while all are being looked up wins over the late answer', async () => {
  let answer = (_units: Unit[]) => {}
  const chosen = useSelection<Unit>({
    selectable: () => true,
    matches: () => new Promise((resolve) => (answer = resolve)),
    list: listOf(units),
  })
  const filling = chosen.selectAll()
  chosen.clear()
  answer(units)
  await filling
  expect([chosen.count, chosen.filling]).toEqual([0, false])
})

test('whoever leaves the list is no longer chosen, seen or not', async () => {
  const list = listOf(units.slice(0, 40), 'more')
  const now = { all: units as readonly Unit[] }
  const chosen = useSelection<Unit>({ selectable: (unit) => unit.ok, matches: async () => now.all, list })
  await chosen.selectAll()
  list.rows = units.slice(0, 80) // scrolled further down
  await nextTick()
  expect([chosen.count, chosen.filling]).toEqual([123, false])

  // the units 1 to 9 and 100 to 136 were switched off, 11 is offline
  now.all = units
    .filter((_, i) => i === 0 || (i > 9 && i < 100))
    .map((unit) => ({ ...unit, ok: unit.ok && unit.nid !== '11' }))
  list.rows = now.all.slice(0, 40)
  await nextTick()
  expect(chosen.has('1') || chosen.has('11') || chosen.has('136'), 'nobody may command them meanwhile').toBe(false)
  expect(chosen.filling).toBe(true)
  chosen.toggle(list.rows[3]!)
  list.rows = [...list.rows] // once more, before those further down are known
  await vi.waitFor(() => expect(chosen.filling).toBe(false))
  expect([chosen.count, chosen.has('12'), chosen.has('99')]).toEqual([79, false, true])
})

test('"all" that was asked for while the list changed means the list as it is now', async () => {
  const list = listOf(units.slice(1, 9))
  const answers: ((units: readonly Unit[]) => void)[] = []
  const matches = () => new Promise<readonly Unit[]>((resolve) => answers.push(resolve))
  const chosen = useSelection<Unit>({ selectable: () => true, matches, list })
  const filling = chosen.selectAll()
  list.rows = units.slice(3, 9)
  answers[0]!(units.slice(1, 9))
  await vi.waitFor(() => answers[1]!(units.slice(3, 9)))
  await filling
  expect(chosen.list.map(({ nid }) => nid)).toEqual(['3', '4', '5', '6', '7', '8'])
})

test('whoever takes one out of "all" means the others, also when that one leaves', async () => {
  const list = listOf(units.slice(1, 9))
  const chosen = useSelection<Unit>({ selectable: () => true, matches: async () => list.rows, list })
  await chosen.selectAll()
  list.rows = units.slice(2, 9)
  await nextTick()
  expect([chosen.count, chosen.whole]).toEqual([7, true])
  chosen.toggle(units[2]!)
  list.rows = units.slice(3, 9)
  await nextTick()
  expect([chosen.count, chosen.whole]).toEqual([6, false])
})

test('who drops out of the choice is told, unless the command was the reason', async () => {
  const list = listOf(units.slice(1, 9))
  const chosen = useSelection<Unit>({ selectable: (unit) => unit.ok, matches: async () => list.rows, list })
  const missed = () => chosen.missed.map(({ nid }) => nid)
  for (const unit of list.rows.slice(0, 4)) chosen.toggle(unit)
  list.rows = units.slice(2, 9).map((unit) => ({ ...unit, ok: unit.nid !== '3' })) // 1 has left the list, 3 is offline
  await nextTick()
  expect([chosen.count, missed()]).toEqual([2, ['1', '3']])

  unitsTold.emit()
  // 2 was switched off, 4 is offline
  list.rows = units.slice(3, 9).map((unit) => ({ ...unit, ok: Number(unit.nid) > 4 }))
  await nextTick()
  expect([chosen.count, missed()]).toEqual([0, ['1', '3', '4']])
  chosen.toggle(list.rows[3]!)
  chosen.clear()
  expect(missed()).toEqual([])
})

test('another filter begins another choice', async () => {
  const list = listOf(units.slice(0, 4))
  const chosen = useSelection<Unit>({ selectable: (unit) => unit.ok, matches: async () => list.rows, list })
  chosen.toggle(list.rows[1]!)
  list.filter = { name: 'a' } // finds the same ones
  list.rows = [...list.rows]
  await nextTick()
  expect([chosen.count, chosen.missed.length]).toEqual([0, 0])
})
