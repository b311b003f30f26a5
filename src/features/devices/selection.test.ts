/*
 * Runs the selection of a device list against a small fake building, to pin down which units stay
 * ticked, which are commanded and which are reported as missed. Each test opens a list over the
 * shared `building`, moves it with `see` or `load`, ticks with `tap` or `turnAll`, and compares
 * what `sent` or `nids` give. Reassigning `building` plays a change made elsewhere: the rows and
 * ticks keep their old records until the list loads or a command reads the units again.
 */
import { reactive } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { CallError } from '@/api/client'
import { openDialogs } from '@/shell/dialogs'
import { unitsTold } from '@/store/units'
import { useSelection } from './selection'

interface Unit {
  nid: string
  name: string
  ok: boolean
  type: string
}
/** every tenth takes no commands, and the last ones are of another type */
let building: Unit[]
// Built anew for each test, since tests reassign it. Of the 137 units 123 take commands: 117 rooms
// (130 less 0, 10 to 120) and the six halls 131 to 136.
beforeEach(() => {
  building = Array.from({ length: 137 }, (_, i) => ({
    nid: String(i),
    name: `Room ${i}`,
    ok: i % 10 !== 0,
    type: i < 130 ? 'room' : 'hall',
  }))
})

/** A list that has loaded the first units that match, and what somebody chooses in it. */
function open({ size = 40, once = false } = {}) {
  // Matches by substring, so "Room 12" finds 12 and 120 to 129, eleven units of which 120 takes no
  // commands.
  const matching = ({ name }: { name: string }) => building.filter((unit) => unit.name.includes(name))
  const list = reactive({
    rows: [] as readonly Unit[],
    state: 'more',
    stale: false,
    filter: { name: '' },
    load,
    replace,
  })
  // Filter and rows change together, and `stale` stays false, so the rows belong to the current
  // filter as soon as this returns.
  const see = (name: string) => Object.assign(list, { filter: { name }, ...page(name) })
  const page = (name: string) => ({
    rows: matching({ name }).slice(0, size),
    state: matching({ name }).length > size ? 'more' : 'noMore',
  })
  // Gives a new array that is no longer than the last, which the selection takes for a change and
  // not for a further page: it renews the ticked records from these rows.
  async function load() {
    see(list.filter.name)
  }
  function replace(unit: Unit) {
    list.rows = list.rows.map((row) => (row.nid === unit.nid ? unit : row))
  }
  see('')
  // Looks into `building` at the time of the call, so a unit that was removed is simply absent
  // from the answer. It is a mock so that a test can make it fail.
  const reads = vi.fn(async (units: readonly Unit[]) =>
    building.filter(({ nid }) => units.some((unit) => unit.nid === nid)),
  )
  const chosen = useSelection<Unit, { name: string }>(
    list,
    {
      selectable: ({ ok }) => ok,
      typeOf: ({ type }) => type,
      matches: async (filter) => matching(filter),
      read: reads,
    },
    { once },
  )
  // Finds the unit by position, which equals its nid only as long as nothing has been filtered out
  // of `building`.
  const tap = (nid: number) => chosen.tap(building[nid]!)
  const nids = () => chosen.list.map(({ nid }) => nid)
  // Stays empty if `use` never calls back, so an empty result means that no command was given.
  const sent = async () => {
    let units: readonly Unit[] = []
    await chosen.use((all) => void (units = all as readonly Unit[]))
    return units.map(({ nid }) => nid)
  }
  return { list, see, chosen, tap, nids, sent, reads }
}

test('what is ticked in one search stays ticked in the next, and is commanded as it is now', async () => {
  const { see, chosen, tap, sent } = open()
  for (const nid of [101, 102, 11]) {
    see(`Room ${nid}`)
    await tap(nid)
  }
  see('Room 11')
  expect([chosen.count, chosen.hidden]).toEqual([3, 2])
  expect(chosen.named()[0]).toContain('Room 101')

  building = building.filter(({ nid }) => nid !== '102').map((unit) => ({ ...unit, name: `Lobby ${unit.nid}` }))
  expect(await sent(), 'those out of sight first').toEqual(['101', '11'])
  expect(chosen.named()[0]).toContain('Lobby 101')
  expect(chosen.missed.map(({ unit, gone }) => [unit.nid, gone])).toEqual([['102', true]])
})

test('what colleagues have done meanwhile is known before a command, also of units in sight', async () => {
  const { list, see, chosen, tap, sent, reads } = open()
  await tap(1)
  building = building.map((unit) => ({ ...unit, name: `Lobby ${unit.nid}` }))
  await sent()
  // Row 2 keeps its old name because only the chosen unit was read and replaced; a reload would
  // have renamed both.
  expect([chosen.named(), list.rows[1]!.name, list.rows[2]!.name]).toEqual([['Lobby 1'], 'Lobby 1', 'Room 2'])

  reads.mockRejectedValue(new CallError('no answer'))
  expect(await sent(), 'it is as the list shows it').toEqual(['1'])
  see('nothing')
  expect(await sent(), 'nobody knows how it is now').toEqual([])
})

test('"all" is what the list shows, loaded or not, and leaves the others as they are', async () => {
  const { see, chosen, tap, nids } = open()
  see('Room 13')
  await tap(13)
  see('Room 12')
  await chosen.turnAll()
  expect(nids().sort()).toEqual(['12', '121', '122', '123', '124', '125', '126', '127', '128', '129', '13'])
  see('')
  expect([chosen.all, chosen.some]).toEqual([false, true])
  await chosen.turnAll()
  // The 13 missed are the rooms 0, 10 to 120. Unit 130 takes no commands either, but as a hall it
  // was never meant.
  expect([chosen.count, chosen.hidden, chosen.all]).toEqual([117, 0, true])
  expect(chosen.missed, 'those that take no commands').toHaveLength(13)

  see('Room 12')
  await chosen.turnAll()
  // Ten ticks go, 12 and 121 to 129, so 117 become 107, and none of these matches the search.
  expect([chosen.count, chosen.hidden, chosen.has('12')], 'all but these').toEqual([107, 107, false])
  see('')
  expect([chosen.hidden, chosen.all]).toEqual([0, false])
})

test('after a search, all that it finds is known to be chosen, however long the list is', async () => {
  const { see, chosen } = open()
  await chosen.turnAll()
  see('Room 1')
  // 48 units match and 40 are loaded, up to 128, so 129 counts as hidden until a watcher has
  // looked up the rest; hence the polling. Of the 117 chosen 37 match, which leaves 80 hidden.
  await vi.waitFor(() => expect([chosen.all, chosen.count, chosen.hidden]).toEqual([true, 117, 80]))
  await chosen.turnAll()
  expect(chosen.count).toBe(80)
})

test('a tap while "all" is looked up wins over the late answer', async () => {
  const { chosen, tap, nids } = open()
  await tap(1)
  // Not awaited, so that the taps fall between the question and its answer. Both 1 and 2 end
  // unticked, and the answer must not tick them again.
  const filling = chosen.turnAll()
  await tap(1)
  await tap(2)
  await tap(2)
  await filling
  expect(nids().slice(0, 2)).toEqual(['3', '4'])
})

test('who takes no commands for a while keeps the tick, and is left out meanwhile', async () => {
  const { list, chosen, tap, sent } = open()
  await tap(3)
  await tap(4)
  building = building.map((unit) => ({ ...unit, ok: unit.nid !== '3' }))
  await list.load()
  expect([await sent(), chosen.has('3'), chosen.missed.length]).toEqual([['4'], true, 1])
  building = building.map((unit) => ({ ...unit, ok: true }))
  await list.load()
  expect(await sent()).toEqual(['3', '4'])
})

test('whoever was left out of "all" counts as left out only until it is ticked or let go', async () => {
  const { list, see, chosen, tap } = open()
  await tap(1)
  see('Room 12')
  await chosen.turnAll()
  expect(chosen.missed.map(({ unit }) => unit.nid)).toEqual(['120'])
  building = building.map((unit) => ({ ...unit, ok: true }))
  await list.load()
  await tap(120)
  expect(chosen.missed).toEqual([])
  building = building.map((unit) => ({ ...unit, ok: unit.nid !== '120' }))
  await list.load()
  // All ten others are still ticked, so this deselects. It must also forget that 120 was once left
  // out, or 120 would be reported as missed again now that it has lost its tick.
  await chosen.turnAll()
  expect([chosen.count, chosen.missed]).toEqual([1, []])
})

test('a unit of another type offers to begin anew, and by itself nothing ends a choice', async () => {
  const { see, chosen, tap, nids } = open()
  await tap(1)
  see('Room 13')
  for (const answer of ['cancel', 'closed', 'confirm'] as const) {
    // The tap waits for the dialog, so it can be awaited only after the answer.
    const tapped = tap(131)
    openDialogs[0]!.answer(answer)
    await tapped
    expect(nids(), answer).toEqual(answer === 'confirm' ? ['131'] : ['1'])
  }
  expect(chosen.type).toBe('hall')
  see('Room 12')
  expect(chosen.type, '"all" is of the type that the list shows').toBe('room')
  see('Room 13')
  // Units of the chosen type are in the list, so no dialog opens, and room 13 is passed over.
  await chosen.turnAll()
  expect(nids()).toEqual(['131', '132', '133', '134', '135', '136'])
})

test('a command ends the choice of the units that it reached, where it is told to', async () => {
  const { tap, nids } = open({ once: true })
  for (const nid of [1, 2, 3]) await tap(nid)
  unitsTold.emit([]) // nobody knows who got it
  unitsTold.emit(['1', '2', '77'])
  expect(nids()).toEqual(['3'])
})

test('the choice is that of a filter only as "all" has made it', async () => {
  const { see, chosen, tap } = open()
  see('Room 12')
  await chosen.turnAll()
  see('')
  expect(chosen.whole).toEqual({ name: 'Room 12' })
  await tap(121)
  // The same units are ticked again, but any change of the ticks drops the filter, and only
  // "Select All" sets it.
  await tap(121)
  expect(chosen.whole).toBeUndefined()
})
