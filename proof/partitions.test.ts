/*
 * Tries at random whether the app names the right schedules before heat pumps are moved or a
 * partition is deleted. change builds a site with partitions and schedules, notes which units the
 * schedules reach in the cloud, makes the change through the pages, and compares the schedules
 * named in the question with those whose units then differ. A mismatch throws with its seed, which
 * sets the dice of the run and so repeats it.
 */
import './prove'
import { expect, test, vi } from 'vitest'
import { open } from '@/shell/stack'
import { unitsToMove } from '@/kinds/heatPump/partitions'
import { person } from '../cloud/asked'
import { isHeatPump } from '../cloud/building/heatPump'
import { buildingOf } from '../cloud/building/units'
import { unitsOf } from '../cloud/schedules/schedule'
import { put, timetableOf } from '../cloud/schedules/timetable'
import { diceOf } from './dice'
import { many } from './many'
import { newSite } from './pages/people'
import { all, begin, near, overlay, pass, tap } from './phone/phone'

/**
 * Id, name and parent, where 0 means none: Pool lies beneath Cellar and so gets level 2, the
 * others level 1.
 */
const PARTITIONS = [
  [12110001, 'Roof', 0],
  [12110002, 'Cellar', 0],
  [12110003, 'Pool', 12110002],
] as const

async function come(query?: { from: string }) {
  open('pages/heatPumpDevice/group/index', query)
  await pass(500)
  await vi.dynamicImportSettled()
  await pass(500)
}

/** Somebody moves heat pumps or deletes a partition. Gives how many schedules then reach other units. */
async function change(seed: number) {
  const dice = diceOf(seed)
  const site = newSite('1211', { commercialHeatPump: 12 })
  await begin(person('otto'), site, 'heatPump', 'pages/user/index', undefined, { does: () => ({ there: 5, back: 5 }) })
  const building = buildingOf(site)
  const { groups, units } = building
  groups.clear()
  for (const [id, name, parentId] of PARTITIONS)
    groups.set(id, { family: 'commercialHeatPump', id, name, parentId, level: parentId ? 2 : 1 })
  // 0 stands for no partition, so a unit has four possible places.
  for (const unit of units.values()) unit.groupId = dice.of([0, ...groups.keys()])

  const timetable = timetableOf(building)
  timetable.list = []
  for (let i = 0; i < 5; i++)
    put(building, {
      name: `Plan ${i}`,
      startDate: '2026-12-01',
      endDate: '2027-12-01',
      alwaysEnable: false,
      excludeDate: '',
      repeatMode: 1,
      scheduleRule: '0 0 0 ? * 1,2,3,4,5,6,7',
      ignoreHoliday: false,
      on: true,
      scheduleType: 'NORMAL',
      commands: [
        {
          ...{ id: '', on: true, runTime: `1${i}:00`, orderName: '', propertyList: [{ name: 'onOff', value: '0' }] },
          deviceType: 'heatingUnit',
          nids: [],
          query: {
            masterType: dice.of(['heatingUnit', 'heatingWaterUnit']),
            partitionCodeList: [...groups.keys()].filter(() => dice.happens(0.3)).map(String),
            unGroupDevice: dice.happens(0.4),
          },
        },
      ],
    })
  // The commands have empty nids, so their query decides anew which units are reached whenever
  // this is called.
  const reached = () =>
    new Map(
      timetable.list.map(({ name, commands }) => [
        name,
        unitsOf(commands[0]!, building)
          .map(({ nid }) => nid)
          .join(),
      ]),
    )
  const before = reached()

  if (dice.happens(0.5)) {
    const moving = [...units.values()].filter((unit) => isHeatPump(unit) && dice.happens(0.2))
    // A run without movers counts as one that changed nothing; if all twelve units are heat pumps,
    // that is about 7 runs in 100 (0.8 to the power of 12).
    if (!moving.length) return 0
    // The page gets the units through this handover; its address says just that something is
    // moved.
    unitsToMove.put(moving.map(({ nid }) => ({ nid })))
    await come({ from: 'move' })
    // Pool lies beneath Cellar, so Cellar is tapped first to get to it.
    for (const name of dice.of([['Roof'], ['Cellar', 'Pool']]))
      await tap(all('button').find(({ textContent }) => textContent.includes(name))!)
    await tap(all('.btn.wide')[0]!)
  } else {
    await come()
    await tap(dice.of(all('.icon-btn').filter((piece) => piece.closest('li'))))
    await tap(near('.away')[0]!)
  }
  await pass(1000)
  // schedules for what is deleted are named too, but keep their units
  const question = overlay()!.textContent.replace(/go on with the units that are there now.*/, '')
  await tap(near('.btn').at(-1)!)
  await pass(1000)
  const after = reached()
  const names = [...before.keys()]
  // Both lists are filtered from the same names and keep their order, so the joined strings can be
  // compared.
  const changed = names.filter((name) => before.get(name) !== after.get(name))
  const named = names.filter((name) => question.includes(`“${name}”`))
  if (named.join() !== changed.join())
    throw new Error(
      `"${question}"\nnames ${named.join() || 'none'}, but others are reached by ${changed.join() || 'none'}\nSEED=${seed} does it again, for partitions`,
    )
  return changed.length
}

test('whoever moves heat pumps or deletes a partition is told which schedules reach others then', async () => {
  const all = await many(60, change)
  // Keeps the test from passing because hardly anything changes: of 60 runs, more than 15 must
  // have changed a schedule. A single run is exempt.
  if (all.length > 1) expect(all.filter(Boolean).length).toBeGreaterThan(all.length / 4)
}, 36_000_000)
