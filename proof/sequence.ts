import type { ControlItem } from '@/api/calls/control'
import type { EndpointName } from '@/api/endpoints'
import type { KindId } from '@/config/kinds'
import { allRights, type Right } from '@/config/rights'
import type { Route } from '@/config/pages'
import { person } from '../cloud/asked'
import { settle, taskOf } from '../cloud/building/commands'
import { buildingOf, change, nidOf, whenChanged } from '../cloud/building/units'
import { families, type Building, type FamilyId, type Unit } from '../cloud/model/machines'
import { now, setClock } from '../cloud/core/clock'
import type { Person } from '../cloud/people'
import { sites } from '../cloud/projects'
import { others } from './actors/others'
import { scheduleMaker } from './actors/scheduleMaker'
import { shortcutMaker } from './actors/shortcutMaker'
import { user } from './actors/user'
import { diceOf, type Dice } from './dice'
import type { Command, Judge, World } from './moments'
import { asNamed } from './outcomes/asNamed'
import { asShown } from './outcomes/asShown'
import { asPlanned } from './outcomes/asPlanned'
import { asPromised } from './outcomes/asPromised'
import { keepsFigures } from './outcomes/keepsFigures'
import { changesFrom, pictures } from './picture'
import { badLine } from './phone/line'
import { begin, leave, pass } from './phone/phone'
import { watchLists } from './reading/below'
import { meanings } from './reading/meanings'
import { sorted } from './reading/meant'
import { namesOf } from './reading/names'
import { ticksOf } from './reading/ticks'

/** Whose equipment is tried, and on which pages. */
export interface Equipment {
  name: string
  who: string
  site: string
  kind: KindId
  holds: Partial<Record<FamilyId, number>>
  starts: readonly Route[]
  /** the pages on which schedules and shortcuts are made */
  makes?: { schedule: Route; shortcut?: Route }
  /** the modes in which its machines are at first, one after the other; without them as they were installed */
  modes?: readonly string[]
  /** the right without which no page leads to these */
  needs?: Right
  /** the machine that the first page is about */
  nid?: string
  /** prepares the cloud once, before all sequences */
  long?(): Promise<unknown>
}

const COMMANDS: readonly EndpointName[] = [
  'deviceControl',
  'batchDeviceControl',
  'deviceControlFCU',
  'batchDeviceControlFCU',
  'heatpumpDeviceControl',
  'sendBatchControl',
  'postChillerControl',
]
/** Calls that give units other names or another place, and the units that they name. */
const ORDERS: Partial<Record<EndpointName, (ask: Record<string, unknown>) => string[]>> = {
  app_deivceReName: ({ nidList }) => nidList as string[],
  app_removeDeviceToGroup: ({ devices }) => (devices as { nid: string }[]).map(({ nid }) => nid),
  associatedExistedGroupFCU: ({ devices }) => (devices as { nid: string }[]).map(({ nid }) => nid),
}
const STEPS = 20
/** ms that machines take to obey where the line to them is slow */
export const LATE = 10_000

/** All judges as one. The first complaint of any of them ends the sequence. */
const all = (judges: readonly Judge[], fail: (what: string) => void): Required<Judge> => {
  const tell = (wrong: string | undefined) => void (wrong && fail(wrong))
  return {
    tapped: (meant) => judges.forEach((one) => one.tapped?.(meant)),
    set: (touch) => void judges.forEach((one) => tell(one.set?.(touch))),
    quiet: () => judges.forEach((one) => one.quiet?.()),
    ordered: (order) => void judges.forEach((one) => tell(one.ordered?.(order))),
    heard: (command) => void judges.forEach((one) => tell(one.heard?.(command))),
    taken: (command) => judges.forEach((one) => one.taken?.(command)),
    changed: (unit) => void judges.forEach((one) => tell(one.changed?.(unit))),
    planned: (plan) => judges.forEach((one) => one.planned?.(plan)),
    picked: (tick) => void judges.forEach((one) => tell(one.picked?.(tick))),
    questioned: (question) => void judges.forEach((one) => tell(one.questioned?.(question))),
    dropped: (drop) => void judges.forEach((one) => tell(one.dropped?.(drop))),
    meddled: (changes, nid) => judges.forEach((one) => one.meddled?.(changes, nid)),
    over: () => void judges.forEach((one) => tell(one.over?.())),
  }
}

/** Puts a building's machines into three rooms, so that there are some to choose and others to leave. */
function spread({ groups, units }: Building) {
  const room = [...groups.values()].findLast(({ family }) => family !== 'commercialHeatPump')
  if (!room) return
  const rooms = [0, 1, 2].map((i) => ({ ...room, id: room.id + i, name: i ? `${room.name}${i}` : room.name }))
  for (const one of rooms) groups.set(one.id, one)
  const inRooms = [...units.values()].filter(({ groupId }) => groupId === room.id)
  inRooms.forEach((unit, i) => (unit.groupId = rooms[i % 3]!.id))
}

/** Who uses the app, often without one of their rights. */
function lackingOne({ who: name, needs }: Equipment, dice: Dice): Person {
  const who = person(name)
  const lacking = dice.happens(0.7) ? dice.of(allRights.filter((right) => right !== needs)) : undefined
  const memberships = who.memberships.map((one) => ({ ...one, rights: one.rights.filter((held) => held !== lacking) }))
  return { ...who, memberships }
}

/** hears of every machine that changes during a sequence */
let watching: ((unit: Unit) => void) | undefined
whenChanged((unit) => watching?.(unit))

/**
 * Somebody uses the app for a while. Gives how many commands have reached the cloud, and how many schedules and
 * shortcuts were made, or fails with the whole story.
 */
export async function sequence(equipment: Equipment, seed: number): Promise<{ commands: number; plans: number }> {
  const dice = diceOf(seed)
  const story: string[] = []
  let fault: Error | undefined
  const fail = (what: string) =>
    void (fault ??= new Error(`${what}\n\nSEED=${seed} does it again, for ${equipment.name}:\n${story.join('\n')}`))
  // the cloud keeps schedules and shortcuts by the site object: a new one has none from the sequence before
  const site = equipment.long ? sites.get(equipment.site)! : { ...sites.get(equipment.site)! }
  site.holds = equipment.holds
  sites.set(site.id, site)
  const who = lackingOne(equipment, diceOf(seed + 0.5))
  const list = watchLists(who)
  const line = badLine(seed, COMMANDS)
  const told: Command[] = []
  /** units have got other names or another place */
  let renewed = false
  const heard = new Map<unknown, Command>()
  const judges: Judge[] = []
  const judge = all(judges, fail)
  /** how all machines were when an order came: another may come before it is answered */
  const before = new Map<unknown, ReturnType<typeof pictures>>()

  const { schedule, shortcut } = dice.happens(0.2) && equipment.makes ? equipment.makes : {}
  const makes = shortcut && dice.happens(0.5) ? shortcut : schedule
  await begin(who, site, equipment.kind, makes ?? dice.of(equipment.starts), equipment.nid, {
    does: line.does,
    asked: list.asked,
    heard(name, ask) {
      const ordered = ORDERS[name]?.(ask)
      if (ordered) {
        story.push(`  the cloud hears ${name} of ${ordered.join(' ')}`)
        before.set(ask, pictures(building))
        judge.ordered({ nids: ordered, ...ticks.ordered(ordered) })
      }
      if (!COMMANDS.includes(name)) return
      const nids = ((ask.nidList as string[]) ?? [ask.nid]).map(nidOf)
      const command: Command = { nids, controls: ask.controls as ControlItem[] }
      story.push(`  the cloud hears ${sorted(command.controls)} to ${nids.length}: ${nids.join(' ')}`)
      told.push(command)
      heard.set(ask, command)
      judge.heard(command)
    },
    answered(name, ask, { success, data, errorMsg }) {
      const ordered = ORDERS[name]?.(ask) ?? []
      for (const nid of ordered) judge.meddled(changesFrom(before.get(ask)!, building.units.get(nid)!), nid)
      if (success && ordered.length) {
        ticks.served(ordered, line.lost)
        renewed = true
      }
      if (errorMsg === 'You may not do this') fail(`${name}: offered to somebody who has no right to it`)
      const command = heard.get(ask)
      if (!command) return
      if (success) judge.taken(Object.assign(command, { task: taskOf(String(data)) }))
      else story.push('  the cloud refuses it')
    },
  })
  const building = buildingOf(site)
  if (makes) spread(building)
  settle() // lets the past of the building happen first
  const { modes } = equipment
  if (modes)
    [...building.units.values()].forEach((unit, i) =>
      change(unit, [{ name: 'runMode', value: modes[i % modes.length]! }]),
    )
  // machines are put into several groups, by dice of their own, so that the user's dice fall as without it
  const own = diceOf(-seed)
  const places = [...building.groups].flatMap(([id, { family }]) => (family === building.main ? id : []))
  for (const unit of building.units.values())
    if (unit.family.id === building.main && places.length && own.happens(0.5)) unit.groupId = own.of(places)
  const { main } = building
  const usual = families.get(main)!.answersIn
  if (own.happens(0.2)) families.get(main)!.answersIn = LATE
  const names = namesOf(building)
  const world: World = { building, dice, tell: (words) => void story.push(words) }
  watching = judge.changed
  let plans = 0
  judges.push(
    { planned: () => void plans++ },
    asShown(),
    names.judge,
    asNamed(names),
    asPromised(building),
    asPlanned(building),
    keepsFigures(building),
  )
  const ticks = ticksOf(building, list.below)
  judges.push(ticks.judge)
  const screen = meanings(building, ticks, names)
  const maker = makes && (makes === schedule ? scheduleMaker : shortcutMaker)(world, judge, screen)
  const holder = maker ?? user(world, judge, screen, { told, renewed: () => renewed, lost: () => line.lost, ticks })
  const colleagues = others(world, judge, !makes)

  for (let step = 0; step < (maker ? 4 * STEPS : STEPS) && !fault && !maker?.isDone(); step++) {
    await pass(dice.happens(0.06) ? 5000 : 1 + dice.below(700))
    if (dice.happens(0.15)) colleagues.act()
    const strange = await list.look()
    if (strange) fail(strange)
    await holder.act()
  }
  leave()
  await pass(LATE + 4000)
  families.get(main)!.answersIn = usual
  for (let hour = 0; hour < (makes && makes === schedule ? 24 : 0); hour++) {
    setClock(now() + 3_600_000)
    settle()
  }
  settle()
  watching = undefined
  if (!fault) judge.over()
  if (fault) throw fault
  return { commands: told.length, plans }
}
