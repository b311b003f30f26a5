import type { Building } from '../../cloud/model/machines'
import { settingsBy } from '../../cloud/building/units'
import type { Command, Judge } from '../moments'
import { changesFrom, pictures } from '../picture'

/** What some machines set by themselves so that it keeps to a lock, or to the temperatures of a mode. */
const HELD = ['runMode', 'fanSpeedSetting', 'tempSetting']

/** In the end no machine is otherwise than somebody wanted it. */
export function nothingElse(building: Building): Judge {
  const { units } = building
  const expected = new Map([...pictures(building)].map(([nid, picture]) => [nid, { ...picture }]))
  /** whose mode others have set: what was told before may not fit it */
  const turned = new Set<string>()
  const told: Command[] = []

  return {
    heard(command) {
      told.push(command)
      return undefined
    },
    meddled(changes) {
      for (const { nid, name, value } of changes) {
        expected.get(nid)![name] = value
        if (/mode/i.test(name)) turned.add(nid)
      }
    },
    over() {
      for (const { nid, name, before, value } of changesFrom(expected, building)) {
        const unit = units.get(nid)!
        // chillers of one system do as their master is told
        const hears = (one: string) =>
          one === nid || (unit.family.id === 'chiller' && units.get(one)?.systemId === unit.systemId)
        const commands = told.filter(({ nids }) => nids.some(hears)).map(({ controls }) => controls)
        const keeps =
          !!unit.family.obeyed && (turned.has(nid) || commands.flat().some((one) => /lock|mode/i.test(one.name)))
        if (keeps && HELD.includes(name)) continue
        if (commands.some((controls) => settingsBy(unit, controls)[name] === value)) continue
        return `${nid} has ${name}=${String(value)} instead of ${String(before)}, and nobody told it so`
      }
      const stuck = [...units.values()].find(({ settings }) => settings.lockOn === '1' && settings.lockOff === '1')
      return stuck && `${stuck.nid} can be switched neither on nor off`
    },
  }
}
