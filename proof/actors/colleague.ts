/*
 * Plays a second user who changes the same building while the app is in use. Each act draws one
 * kind of change, carries it out and tells it in one line. Schedules and unit names are changed
 * directly in the cloud's building, while shortcuts and groups go through requests made as the
 * given person.
 */
import type { QuickControl } from '@/api/calls/shortcuts'
import { asked } from '../../cloud/asked'
import { rename } from '../../cloud/building/units'
import type { Person } from '../../cloud/people'
import { put, timetableOf } from '../../cloud/schedules/timetable'
import type { Actor, World } from '../moments'

/** Somebody else who looks after the same building, on a phone of their own. */
export function colleague({ building, dice, tell }: World, who: Person): Actor {
  const { id: projectId } = building.site
  let named = 0
  // The counter only grows, so one colleague never gives the same name twice and every renaming is
  // a real change.
  const newName = () => `Theirs ${++named}`

  async function plan() {
    const timetable = timetableOf(building)
    const schedule = dice.of(timetable.list)
    if (!schedule) return 'finds no schedule'
    const { name } = schedule
    const what = dice.below(6)
    if (what === 0) {
      timetable.list = timetable.list.filter((one) => one !== schedule)
      return `deletes the schedule "${name}"`
    }
    if (what < 3) {
      schedule.on = !schedule.on
      return `switches "${name}" ${schedule.on ? 'on' : 'off'}`
    }
    // The change is made on a copy, and put receives the original beside it. Draws of 4 and 7 give
    // the time 14:17; minutes start at 10, so they always have two digits. A schedule without
    // commands is renamed instead.
    const [first, ...rest] = schedule.commands
    const changed =
      what === 3 && first
        ? { ...schedule, commands: [{ ...first, runTime: `1${dice.below(10)}:${10 + dice.below(50)}` }, ...rest] }
        : what === 4
          ? { ...schedule, endDate: `2028-0${1 + dice.below(9)}-15` }
          : { ...schedule, name: newName() }
    put(building, changed, schedule)
    return `changes "${name}": ${changed.name}, until ${changed.endDate}, ${changed.commands[0]?.runTime}`
  }

  async function shortcut() {
    const { data } = await asked('postQuickControlList', { projectId }, who)
    // Shortcuts marked isAll are left out, so they are never deleted, switched or renamed here.
    const one = dice.of((data as QuickControl[]).filter(({ isAll }) => !isAll))
    if (!one) return 'finds no shortcut'
    const { id, name, onOff } = one
    const what = dice.below(5)
    if (!what) await asked('postQuickControlDelete', [id], who)
    else if (what < 3) {
      await asked('postQuickControlSetOnOff', { projectId, id, onOff: onOff === 'ON' ? 'OFF' : 'ON' }, who)
    } else {
      const change = what === 3 ? { remark: newName() } : { name: newName() }
      await asked('postQuickControlUpdate', { id, projectId, ...change }, who)
    }
    // The words are indexed by the draw, so their order has to match the branches above: 0
    // deletes, 1 and 2 switch, 3 describes, 4 renames.
    return `${['deletes', 'switches', 'switches', 'describes', 'renames'][what]} the shortcut "${name}"`
  }

  async function group() {
    const one = dice.of([...building.groups.values()])
    // Without any group there is nothing to rename or delete, so one is made.
    if (!one || dice.happens(0.3)) {
      const name = newName()
      await asked('app_addGroup', { projectId, name, parentId: null }, who)
      return `makes the group "${name}"`
    }
    const { id, name } = one
    if (dice.happens(0.2)) {
      await asked('deleteGroup', [id], who)
      return `deletes the group "${name}"`
    }
    await asked('app_editGroup', { id, name: newName() }, who)
    return `renames the group "${name}"`
  }

  async function unit() {
    const one = dice.of([...building.units.values()])
    // The old name is taken first, because rename changes the unit itself.
    const { name } = one
    rename(one, newName())
    return `calls ${name} "${one.name}"`
  }

  // plan is listed twice to make schedules the most frequent target.
  return {
    async act() {
      tell(`  a colleague ${await dice.of([plan, plan, shortcut, group, unit])()}`)
    },
  }
}
