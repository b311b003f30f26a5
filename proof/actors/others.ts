/*
 * Lets things happen to the machines apart from what the user does: each `act` draws one machine,
 * and `happen` changes it and returns the words for the story. The pictures of the building have
 * to be taken before that, since the judge is given the differences between them and the state of
 * all machines afterwards. The list of machines is drawn up once, when the actor is made.
 */
import { change, rename } from '../../cloud/building/units'
import type { Unit } from '../../cloud/model/machines'
import { Wear } from '../../cloud/model/wear'
import type { Judge, World } from '../moments'
import { changesFrom, pictures } from '../picture'

/** What others set, and the figures that they choose. */
const SETTINGS = ['onOff', 'acStatus', 'runMode', 'modeSetting', 'tempSetting', 'control_mode', 'i_target_temp']
const FIGURES: Readonly<Record<string, string>> = { tempSetting: '25', i_target_temp: '9' }

/**
 * Whatever else happens to machines: others set them, they fail, or lose their signal. With `moves` they also
 * change their groups and names.
 */
export function others(
  { building, dice, tell }: World,
  judge: Pick<Required<Judge>, 'meddled'>,
  moves: boolean,
): { act(): void } {
  const units = [...building.units.values()]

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
    if (moves && dice.happens(0.1)) {
      const groups = [...building.groups.values()].filter((group) => group.family === family.id)
      // 0 is always in the draw, so this also works where the family has no groups.
      return `is moved to group ${(unit.groupId = dice.of([0, ...groups.map(({ id }) => id)]))}`
    }
    if (moves && dice.happens(0.1)) {
      // The cut keeps names from growing with each renaming: 20 characters, a space and two digits
      // make 23 at most.
      rename(unit, `${unit.name.slice(0, 20)} ${dice.below(100)}`)
      return `is called ${unit.name}`
    }
    const name = dice.of(SETTINGS.filter((one) => one in family.abilities))
    if (!name) return 'is only looked at'
    const values = family.abilities[name]!.labels?.filter(([, , , only]) => !only || only.includes(unit.type.code))
    // A figure goes before the labels, so `tempSetting` always becomes 25; only settings without a
    // figure need `values`.
    const value = FIGURES[name] ?? dice.of(values!)[0]
    change(unit, [{ name, value }])
    return `is set by somebody else: ${name}=${value}`
  }

  return {
    act() {
      const unit = dice.of(units)
      const before = pictures(building)
      tell(`  ${unit.nid} ${happen(unit)}`)
      judge.meddled(
        units.flatMap((one) => changesFrom(before, one)),
        unit.nid,
      )
    },
  }
}
