import { managersOf } from '../projects'
import { command, tasksOf, whenDue } from '../building/commands'
import type { Words, Building, Unit, Site } from '../model/machines'
import { chance, dayText, localText, now } from '../core/clock'
import { mailbox } from '../people'
import { daysFrom, momentOf } from '../schedules/days'
import { devicesOf, enterpriseOf, SAVING, savingOf, type Enterprise } from './enterprise'

const MINUTE = 60_000
const HOUR = 60 * MINUTE
const DAY = 24 * HOUR

/** "01" there is too little power, "02" too much, "03" rooms are to be milder */
type Type = '01' | '02' | '03'
export const NAMES: Readonly<Record<Type, Words>> = {
  '01': ['Peak shaving', '削峰响应'],
  '02': ['Valley filling', '填谷响应'],
  '03': ['Temperature control', '温控响应'],
}

/** The name of a type in the log: Chinese where the project is in China. */
const nameIn = ({ zone }: Site, type: Type) => NAMES[type][zone === 8 ? 1 : 0]

/** At which hours the power plant asks for help, for which, and on what share of the days. */
const HOURS: readonly (readonly [hour: number, type: Type, often: number])[] = [
  [2, '02', 0.15],
  [10, '01', 0.4],
  [14, '03', 0.25],
  [18, '01', 0.4],
]

/** By level: how many minutes ahead a task is announced, and for how many it can be refused. Nobody refuses level 0. */
export const LEVELS: readonly { name: Words; ahead: number; open: number }[] = [
  { name: ['Minute level', '分钟级'], ahead: 30, open: 10 },
  { name: ['Hour level', '小时级'], ahead: 180, open: 30 },
  { name: ['Day-ahead level', '日前级'], ahead: 1200, open: 60 },
]

/** Some hours in which the devices of an enterprise take less power than usual, or more. */
export interface GridTask {
  id: string
  type: Type
  level: number
  accounts: readonly string[]
  /** when it is announced, can no longer be refused, begins and ends */
  at: number
  closes: number
  start: number
  end: number
  /** when the power plant takes it back */
  cancelled?: number
  /** why the enterprise refused */
  refused?: string
  /** the devices that took no part when it was announced */
  out: ReadonlySet<string>
  /** kW: asked for and given */
  target: number
  given?: number
  /** the units that it changed */
  changed?: readonly Unit[]
  feedback?: { comfortLevel: string; suggestion?: string }
}

export const State = { open: 0, ahead: 1, refused: 2, running: 3, over: 4, cancelled: 5 } as const
export function stateOf(one: GridTask, time = now()): number {
  if (one.refused !== undefined) return State.refused
  if (one.cancelled && time >= one.cancelled) return State.cancelled
  if (time < one.closes) return State.open
  if (time < one.start) return State.ahead
  return time < one.end ? State.running : State.over
}
const ANSWERED: readonly number[] = [State.ahead, State.running, State.over]
export const isAnswered = (one: GridTask) => ANSWERED.includes(stateOf(one))

/** What the power plant asks of an enterprise between two moments, the newest first. */
function asked({ site, accounts, promised, out }: Enterprise, from: number, to: number): GridTask[] {
  if (!accounts.length) return []
  return daysFrom(dayText(from, site.zone), dayText(to + DAY, site.zone))
    .flatMap((day) =>
      HOURS.flatMap(([hour, type, often], i): GridTask[] => {
        const dice = (what: string) => chance(site.id, day, i, what)
        const level = Math.floor(dice('level') * LEVELS.length)
        const { ahead, open } = LEVELS[level]!
        const start = momentOf(day, `${hour}:${dice('half') < 0.5 ? '00' : '30'}`, site.zone)
        const at = start - ahead * MINUTE
        const closes = at + open * MINUTE
        if (dice('asks') > often || at <= from || at > to) return []
        const concerned = dice('all') < 0.6 ? accounts : [accounts[Math.floor(dice('which') * accounts.length)]!]
        const target = promised * concerned.length * (0.8 + dice('target') * 0.4) * (type === '02' ? 0.25 : 1)
        return [
          {
            id: `DR${site.id}-${day.replaceAll('-', '')}-${i + 1}`,
            type,
            level,
            accounts: concerned,
            at,
            closes,
            start,
            end: start + (dice('long') < 0.5 ? 1 : 2) * HOUR,
            cancelled: dice('cancelled') < 0.06 ? (closes + start) / 2 : undefined,
            out,
            target,
          },
        ]
      }),
    )
    .sort((a, b) => b.at - a.at)
}

/** The outcome of a task that was over before the building was made. */
function past(one: GridTask): GridTask {
  if (one.level && chance(one.id, 'refused') < 0.12) return { ...one, refused: 'Guests in the building' }
  return { ...one, given: one.target * (0.7 + chance(one.id, 'given') * 0.5) }
}

interface Book {
  /** the newest first */
  list: GridTask[]
  /** those that still have to begin or to end */
  due: Set<GridTask>
  /** tasks are worked out up to this moment */
  until: number
}
const books = new WeakMap<Building['site'], Book>()

function bookOf(building: Building, time = now()): Book {
  const enterprise = enterpriseOf(building)
  const { site, since } = building
  const book = books.get(site) ?? { list: [], due: new Set(), until: enterprise.signed }
  books.set(site, book)
  if (Math.floor(time / MINUTE) <= Math.floor(book.until / MINUTE)) return book
  const fresh = asked(enterprise, book.until, time).map((one) => (one.end <= since ? past(one) : one))
  book.until = time
  book.list = [...fresh, ...book.list]
  for (const one of fresh) {
    if (one.end > since) book.due.add(one)
    if (one.at > since) announce(enterprise, one)
  }
  return book
}
/** The newest first. */
export const gridTasksOf = (building: Building): readonly GridTask[] => bookOf(building).list
export const runningIn = (building: Building) => gridTasksOf(building).find((one) => stateOf(one) === State.running)

/** Text messages arrive in the mailbox. */
function announce({ site, notify, told }: Enterprise, { id, type, at }: GridTask) {
  if (!notify.smsNotify) return
  for (const person of managersOf(site))
    if (told.has(person.id)) mailbox.unshift({ to: person.phone, purpose: nameIn(site, type), code: id, at })
  mailbox.length = Math.min(mailbox.length, 50)
}

/** The devices that take part. They were fixed when the task was announced. */
export const unitsIn = ({ accounts, out }: GridTask, building: Building) =>
  devicesOf(enterpriseOf(building), building, accounts).filter(({ nid }) => !out.has(nid))

/** The values of `SAVING` while a task runs, and afterwards. */
export const valuesOf = ({ type }: GridTask) => (type === '02' ? (['0', '1'] as const) : (['1', '0'] as const))

/** Has units save power, or stop it, as a schedule would; answers with those that obey. */
function tell(site: Site, one: GridTask, units: readonly Unit[], value: string, at: number): Unit[] {
  if (!units.length) return []
  const [day = '', time = ''] = localText(at, site.zone).split(' ')
  const of = `${nameIn(site, one.type)} ${day.slice(5)}`
  const period = { startTime: day, endTime: day, prjScheduleTime: time.slice(0, 5) }
  const { steps } = command({ kind: 'schedule', units, controls: [{ name: SAVING, value }], of, period, at })
  return steps.filter(({ outcome }) => outcome === 'SUCCESS').map(({ unit }) => unit)
}

function begin(one: GridTask, building: Building): Unit[] {
  const [during] = valuesOf(one)
  // units that have this value already are not changed, and keep it afterwards
  const others = unitsIn(one, building).filter(({ settings }) => settings[SAVING] !== during)
  const changed = tell(building.site, one, others, during, one.start)
  const running = changed.filter(({ settings }) => settings.onOff === '1')
  one.given = running.reduce((sum, unit) => sum + savingOf(unit), 0)
  return changed
}

whenDue((building, time) => {
  const { site } = building
  if (!site.accounts) return
  const { due } = bookOf(building, time)
  for (const one of [...due].sort((a, b) => a.start - b.start)) {
    const state = stateOf(one, time)
    if (state === State.refused || state === State.cancelled) due.delete(one)
    if (state !== State.running && state !== State.over) continue
    // reading the log puts the past runs of schedules into it first; as long as it is empty this task waits
    if (!one.changed && !tasksOf(site.id).length) continue
    one.changed ??= begin(one, building)
    if (state === State.running) continue
    tell(site, one, one.changed, valuesOf(one)[1], one.end)
    due.delete(one)
  }
})
