import { reactive } from 'vue'
import { expect, test } from 'vitest'
import { useSelection } from './selection'

interface Unit {
  nid: string
  ok: boolean
}
const units: Unit[] = Array.from({ length: 137 }, (_, i) => ({ nid: String(i), ok: i % 10 !== 0 }))

test('after "select all" an untick leaves every other match chosen, loaded or not', async () => {
  const chosen = useSelection<Unit>({ selectable: (unit) => unit.ok, matches: async () => units })
  await chosen.selectAll()
  expect([chosen.count, chosen.all]).toEqual([123, true])
  chosen.toggle(units[1]!)
  chosen.toggle(units[2]!)
  chosen.toggle(units[10]!) // cannot be chosen
  expect([chosen.count, chosen.all, chosen.has('1'), chosen.has('136')]).toEqual([121, false, false, true])
})

test('whoever ticks all one by one has chosen all', () => {
  const list = reactive({ rows: units.slice(0, 4), state: 'more', stale: false })
  const chosen = useSelection<Unit>({ selectable: (unit) => unit.ok, matches: async () => units, list })
  for (const unit of list.rows) chosen.toggle(unit)
  expect([chosen.count, chosen.all], 'more may come').toEqual([3, false])
  list.state = 'noMore'
  expect(chosen.all).toBe(true)
  chosen.toggle(units[1]!)
  expect(chosen.all).toBe(false)
})

test('a change while all are being looked up wins over the late answer', async () => {
  let answer = (_units: Unit[]) => {}
  const chosen = useSelection<Unit>({
    selectable: () => true,
    matches: () => new Promise((resolve) => (answer = resolve)),
  })
  const filling = chosen.selectAll()
  chosen.clear()
  answer(units)
  await filling
  expect([chosen.count, chosen.filling]).toEqual([0, false])
})
