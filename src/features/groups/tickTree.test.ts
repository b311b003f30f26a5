/*
 * Grows trees from plain records and a shape, taps places in them and compares the marks, counts
 * and ticked ids that follow. A tap changes nothing but the set of ticked ids, from which the rest
 * is worked out. The taps within a test therefore build on each other, and their order matters.
 * The records in `tree` are shared by several tests and stay as they are.
 */
import { expect, it } from 'vitest'
import { ref } from 'vue'
import { useTickTree, type TreeShape } from './tickTree'

interface Group {
  id: number
  children?: Group[]
  devices?: number[]
  total?: number
}
/**
 * The letters G and D tell a group from a device where both have the same id.
 */
const withDevices: TreeShape<Group, number> = {
  group: (one) => ({ id: one.id, name: `G${one.id}`, children: one.children, leaves: one.devices }),
  leaf: (id) => ({ id, name: `D${id}` }),
}
const withoutDevices: TreeShape<Group> = {
  group: (one) => ({ id: one.id, name: `G${one.id}`, children: one.children, total: one.total }),
}

// device 1 and group 1 have the same id; group 4 is empty
const tree: Group[] = [
  { id: 1, devices: [1, 20], children: [{ id: 2, devices: [21, 22] }, { id: 3, devices: [23] }, { id: 4 }] },
  { id: 5, devices: [30] },
]

it('derives marks and counts of groups from the ticked devices', () => {
  const ticks = useTickTree(tree, withDevices, { keeps: 'leaves' })
  const marks = () => [1, 2, 3, 4, 5].map((id) => ticks.mark(id)).join(' ')

  ticks.toggle(21)
  expect(marks()).toBe('half half off off off')
  expect(ticks.count(1)).toEqual([1, 5])
  // Group 2 was "half", and only "on" makes a tap untick, so 22 joins 21.
  ticks.toggle(2) // a tap on a group that is ticked in part ticks all of it
  ticks.toggle(3)
  ticks.toggle(20)
  expect(marks()).toBe('half on on off off')
  // A bare id is looked up among the groups first, so device 1 is reached by its node; devices
  // stand before groups in a level.
  ticks.toggle(ticks.level(1)[0]!) // device 1, not group 1
  expect(marks()).toBe('on on on off off')
  expect(ticks.count(1)).toEqual([5, 5])
  ticks.toggle(22)
  expect(marks()).toBe('half half on off off')
  // Group 4 has no device whose id could be kept, so this tap leaves the set at 1, 20, 21 and 23.
  ticks.toggle(4)
  expect(ticks.ticked.value.size).toBe(4)
  expect(ticks.chosen.value.flatMap((node) => node.leaf ?? [])).toEqual([1, 20, 21, 23])
})

it('shows who cannot be ticked, and counts them nowhere', () => {
  const shape = {
    ...withDevices,
    // This bars 23 and 30, the only devices of groups 3 and 5, whose totals become 0. An "off"
    // group without a total does not hold its parent back, so group 1 can still be "on" with 4 of
    // 4.
    leaf: (id: number) => ({ id, name: `D${id}`, barred: id > 22 ? 'silent' : undefined }),
  }
  const ticks = useTickTree(tree, shape, { keeps: 'leaves' })
  ticks.toggle(23)
  ticks.toggleShown()
  expect([...ticks.ticked.value]).toEqual([1, 20, 21, 22])
  expect([ticks.all.value, ticks.mark(1), ticks.count(1), ticks.mark(3)]).toEqual([true, 'on', [4, 4], 'off'])
})

it('keeps ids ticked that it does not show', () => {
  const records = ref<Group[]>([])
  const ticks = useTickTree(records, withDevices, { keeps: 'leaves' })
  ticks.ticked.value = new Set([21, 99]) // before the tree has loaded
  records.value = tree
  expect(ticks.count(1)).toEqual([1, 5])
  ticks.toggleShown()
  // The six devices shown and the unknown 99 make seven; `all` looks only at what the tree shows.
  expect([ticks.all.value, ticks.ticked.value.size]).toEqual([true, 7])
  ticks.toggleShown()
  expect([...ticks.ticked.value]).toEqual([99])
})

it('ticks groups themselves where the tree holds no devices', () => {
  const groups: Group[] = [
    {
      id: 1,
      total: 12,
      children: [
        { id: 2, total: 4 },
        { id: 3, total: 7 },
      ],
    },
    { id: 5, total: 0 },
  ]
  const ticks = useTickTree(groups, withoutDevices, { keeps: 'leaves' })
  ticks.toggle(3)
  expect([ticks.mark(1), ticks.count(1)]).toEqual(['half', [7, 12]])
  ticks.toggle(2)
  // Group 1 has a total of its own, 12, though its children add up to 11. While it is "half" it
  // counts the 7 of group 3; once "on" it counts all 12.
  expect([ticks.mark(1), ticks.count(1)]).toEqual(['on', [12, 12]])
  expect(ticks.chosen.value.map((node) => node.id)).toEqual([1, 2, 3])
  ticks.toggle(5)
  expect(ticks.all.value).toBe(true)
})

it.each([
  // menus: a tick also ticks what is above it, which stays when the tick is taken away
  [{ down: true, up: true }, [2], [1, 2], 'half'],
  [{ down: true, up: true }, [2, 2], [1], 'half'],
  [{ down: true, up: true }, [1, 2], [1, 3, 4], 'half'],
  [{ down: true, up: true }, [1], [1, 2, 3, 4], 'on'],
  // departments: each is ticked alone
  [{}, [1, 2, 1], [2], 'off'],
  [{}, [1], [1], 'on'],
])('ticks nodes with the rule %j', (rule, taps, left, mark) => {
  // Without a `leaf` in the shape the devices are ignored, so group 1 has just the groups 2, 3 and
  // 4 below it.
  const ticks = useTickTree(tree, withoutDevices, { keeps: 'nodes', ...rule })
  for (const id of taps) ticks.toggle(id)
  expect([...ticks.ticked.value].sort()).toEqual(left)
  expect(ticks.mark(1)).toBe(mark)
})

it('leads into the tree and back', () => {
  const ticks = useTickTree(tree, withDevices, { keeps: 'leaves' })
  expect(ticks.level().map((node) => node.id)).toEqual([1, 5])
  expect(ticks.level(2).map((node) => node.name)).toEqual(['D21', 'D22'])
  expect(ticks.level(77)).toEqual([])
  expect(ticks.path(22).map((node) => node.name)).toEqual(['G1', 'G2', 'D22'])
})

it('ticks 5,000 devices at once', () => {
  const floors = Array.from({ length: 50 }, (_, g) => ({
    id: g,
    devices: Array.from({ length: 100 }, (_, d) => 1000 + g * 100 + d),
  }))
  const ticks = useTickTree([{ id: -1, children: floors }], withDevices, { keeps: 'leaves' })
  // The tree is grown when it is first read, so this keeps that work out of the measured time.
  ticks.level()
  const start = process.cpuUsage() // processor time, which does not grow when the machine is busy
  ticks.toggle(-1)
  expect(ticks.count(-1)).toEqual([5000, 5000])
  expect(process.cpuUsage(start).user / 1000).toBeLessThan(250) // far above what it takes, far below what a slow rule would
})
