import type { Building, Settings, Unit } from '../../cloud/model/machines'
import { tasksOf, type Step, type Task } from '../../cloud/building/commands'
import { settingsBy } from '../../cloud/building/units'
import type { Command, Judge } from '../moments'
import { changesFrom, pictureOf, pictures } from '../picture'
import { MODES } from '../reading/controlPage'
import { sorted } from '../reading/meant'

/** Machines of these families change `HELD` by themselves, to keep to a lock or to the temperatures of a mode. */
const HOLD = ['indoor', 'AC_FCU', 'commercialHeatPump']
const HELD = ['runMode', 'fanSpeedSetting', 'fan7SpeedSetting', 'tempSetting']

const LOCK = /^(isL|l)ock/

/** What the screen showed, as locks leave it: they force their values on the machine at once. */
function keptToLocks(unit: Unit, shown: Settings): Settings {
  const settings = { ...unit.settings, ...shown }
  unit.family.obeyed?.({ ...unit, settings }, [], 0)
  return Object.fromEntries(Object.keys(shown).map((name) => [name, settings[name]!]))
}

/**
 * A machine that has obeyed is as the screen showed it, also in settings that the command did not name. Nothing else
 * has changed, neither in this machine nor anywhere in the building.
 */
export function asPromised(building: Building): Judge {
  const known = pictures(building)
  const running: Command[] = []
  const judged = new Set<Step>()
  /** settings that have changed, so that the screen may have shown an old value: "n1001-1 onOff" */
  const recentlyChanged = new Set<string>()
  /** complaints about machines that changed without a command; `meddled` takes back those that others have changed */
  const unexplained = new Map<string, string>()

  const logged = new Set<Task>(tasksOf(building.site.id))
  /** schedules and shortcuts do not command through the phone, so their commands are read in the log */
  function readLog() {
    for (const task of tasksOf(building.site.id))
      if ((task.kind === 'schedule' || task.kind === 'shortcut') && !logged.has(task)) {
        logged.add(task)
        running.push({ nids: task.steps.map(({ unit }) => unit.nid), controls: task.controls, task })
      }
  }

  /** the command that a machine has just obeyed */
  function obeyed(unit: Unit): Command | undefined {
    readLog()
    for (const command of running) {
      const did = ({ done, outcome }: Step) => done && outcome === 'SUCCESS'
      const step = command.task?.steps.find((one) => one.unit === unit && did(one) && !judged.has(one))
      if (!step) continue
      judged.add(step)
      return command
    }
    return undefined
  }

  /** whether a machine is still on its way to a setting */
  const awaits = (unit: Unit, name: string) =>
    running.some(
      ({ task, controls }) =>
        task!.steps.some((one) => one.unit === unit && !one.done) && name in settingsBy(unit, controls),
    )

  /** after a change of mode any other setting may have changed too */
  const isRecentlyChanged = ({ nid }: Unit, name: string) =>
    [name, ...MODES].some((one) => recentlyChanged.has(`${nid} ${one}`))

  /**
   * Whether a machine may refuse what the screen offered: because of its state always; because of its type only if
   * others can do it; because of its mode also if it was told later than it was chosen. A command that also chooses the
   * mode has to suit it.
   */
  function isExcused({ controls, task }: Command, { unit, reason }: Step) {
    const { because } = reason!
    if (because === 'state') return true
    if (because === 'mode') {
      if (controls.some(({ name }) => isRecentlyChanged(unit, name))) return true
      if (controls.some(({ name }) => MODES.includes(name))) return false
      if (task!.kind === 'schedule' || task!.kind === 'shortcut') return true
    }
    return task!.steps.some((other) => other.reason?.because !== because)
  }

  function wrongWith(unit: Unit, { nids, controls, meant, task }: Command): string | undefined {
    const { nid, family } = unit
    const before = known.get(nid)!
    const now = pictureOf(unit)
    const because = `after it was told ${sorted(controls)}`
    if (!nids.includes(nid) && !meant?.also?.includes(nid))
      return `${nid} does as others are told, and the screen did not name it`
    const told = settingsBy(unit, controls)
    const holds = HOLD.includes(family.id)
    const isSure = (name: string) => name in told && !(holds && HELD.includes(name) && isRecentlyChanged(unit, name))
    // a schedule goes as far as locks let it
    const locks = holds && (task?.kind === 'schedule' || controls.some(({ name }) => LOCK.test(name)))
    const seen = { ...settingsBy(unit, meant?.shown ?? []), ...told }
    const shown = locks ? keptToLocks(unit, seen) : seen
    for (const [name, value] of Object.entries(shown))
      if (now[name] !== value && (isSure(name) || !(isRecentlyChanged(unit, name) || awaits(unit, name))))
        return `${nid} has ${name}=${String(now[name])} ${because}, but the screen showed ${name}=${value}`
    const ends = 'onOff' in told ? ['standsBy'] : []
    const keeps = holds && (locks || controls.some(({ name }) => MODES.includes(name)))
    for (const [name, value] of Object.entries(now))
      if (before[name] !== value && !(name in shown) && ![...ends, ...(keeps ? HELD : [])].includes(name))
        return `${nid} has ${name}=${String(value)} instead of ${String(before[name])} ${because}`
    return undefined
  }

  return {
    taken: (command) => void running.push(command),
    changed(unit) {
      const command = obeyed(unit)
      const wrong = command ? wrongWith(unit, command) : undefined
      for (const { nid, name, value } of changesFrom(known, unit)) {
        recentlyChanged.add(`${nid} ${name}`)
        if (!command) unexplained.set(nid, `${nid} has ${name}=${String(value)}, and nobody told it so`)
      }
      known.set(unit.nid, pictureOf(unit))
      return wrong
    },
    meddled(changes) {
      for (const { nid, name, value } of changes) {
        unexplained.delete(nid)
        recentlyChanged.add(`${nid} ${name}`)
        known.set(nid, { ...known.get(nid), [name]: value })
      }
    },
    over() {
      const [unexplainedOne] = unexplained.values()
      if (unexplainedOne) return unexplainedOne
      for (const unit of building.units.values())
        for (const { nid, name, value } of changesFrom(known, unit))
          return `${nid} has ${name}=${String(value)}, and nobody knows why`
      const stuck = [...building.units.values()].find(
        ({ settings }) => settings.lockOn === '1' && settings.lockOff === '1',
      )
      if (stuck) return `${stuck.nid} can be switched neither on nor off`
      for (const command of running)
        for (const step of command.task!.steps)
          if (step.reason && !isExcused(command, step))
            return `${step.unit.nid} was told ${sorted(command.controls)}, which it cannot do: ${step.reason.words[0]}`
      return undefined
    },
  }
}
