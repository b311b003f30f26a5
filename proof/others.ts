import type { ControlItem } from '@/api/calls/control'
import { change, settingsBy } from '../cloud/building/units'
import type { Building, Unit } from '../cloud/model/machines'
import { Wear } from '../cloud/model/wear'
import type { Dice } from './dice'

/** What can be set by others, and the figures that they like. */
const SETTINGS = ['onOff', 'acStatus', 'runMode', 'modeSetting', 'tempSetting', 'control_mode', 'i_target_temp']
const FIGURES: Readonly<Record<string, string>> = { tempSetting: '25', i_target_temp: '9' }

/** What some machines set by themselves so that it keeps to a lock, or to the temperatures of a mode. */
const HELD = ['runMode', 'fanSpeedSetting', 'tempSetting']

/** Every machine as it is, without what passes by itself: temperatures, faults, the way of a lift. */
const picture = ({ name, groupId, offline, settings }: Unit): Record<string, unknown> => ({
  ...settings,
  name,
  groupId,
  offline,
})

/** Everybody else in a building, and what comes of the machines there. */
export function others({ units, groups }: Building, dice: Dice) {
  const expected = new Map([...units].map(([nid, unit]) => [nid, picture(unit)]))
  /** whose mode others have set: what was told before may not fit it */
  const turned = new Set<string>()

  function happen(unit: Unit): string {
    const { family } = unit
    if (dice.happens(0.15)) {
      unit.offline = !unit.offline
      return `is ${unit.offline ? 'gone' : 'back'}`
    }
    if (dice.happens(0.1)) {
      unit.wear = new Wear(unit.nid, family.faults, dice.of(['now', 'never']))
      return 'fails or works again'
    }
    if (dice.happens(0.1)) return `is moved to group ${(unit.groupId = dice.of([0, ...groups.keys()]))}`
    const name = dice.of(SETTINGS.filter((one) => one in family.abilities))
    const value = FIGURES[name] ?? dice.of(family.abilities[name]!.labels!)[0]
    change(unit, [{ name, value }])
    if (/mode/i.test(name)) turned.add(unit.nid)
    return `is set by somebody else: ${name}=${value}`
  }

  return {
    /** other people, schedules, faults */
    meddle(unit: Unit): string {
      const before = new Map([...units].map(([nid, one]) => [nid, picture(one)]))
      const what = happen(unit)
      for (const [nid, one] of units)
        for (const [name, value] of Object.entries(picture(one)))
          if (before.get(nid)![name] !== value) expected.get(nid)![name] = value
      return `  ${unit.nid} ${what}`
    },

    /** a machine that is otherwise than anybody wanted it */
    unexplained(told: readonly { nids: readonly string[]; controls: readonly ControlItem[] }[]): string | undefined {
      for (const unit of units.values()) {
        const { nid, family, settings } = unit
        // chillers of one system do as their master is told
        const hears = (one: string) =>
          one === nid || (family.id === 'chiller' && units.get(one)?.systemId === unit.systemId)
        const commands = told.filter(({ nids }) => nids.some(hears)).map(({ controls }) => controls)
        const keeps =
          !!family.obeyed && (turned.has(nid) || commands.flat().some(({ name }) => /lock|mode/i.test(name)))
        for (const [name, value] of Object.entries(picture(unit))) {
          const before = expected.get(nid)![name]
          if (before === value || (keeps && HELD.includes(name))) continue
          if (commands.some((controls) => settingsBy(unit, controls)[name] === value)) continue
          return `${nid} has ${name}=${value} instead of ${before}, and nobody told it so`
        }
        if (settings.lockOn === '1' && settings.lockOff === '1') return `${nid} can be switched neither on nor off`
      }
      return undefined
    },
  }
}
