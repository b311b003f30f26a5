import { families, type Building, type Unit } from '../../cloud/model/machines'
import type { Judge } from '../moments'
import { MODES } from '../reading/controlPage'

/** Choosing another mode keeps the set temperature where that mode allows it, or brings back an earlier one. */
export function keepsFigures({ units, main }: Building): Judge {
  /** whether the machine, or any such machine, takes this temperature in this mode */
  function takes(mode: readonly [name: string, value: string], temperature: string, unit?: Unit): boolean {
    const family = unit?.family ?? families.get(mode[0] === 'modeSetting' ? 'commercialHeatPump' : main)!
    const { limit, relateCtrl = [] } = family.abilities.tempSetting!.more ?? {}
    const own =
      relateCtrl.flatMap(({ value }) => value.find((one) => one.masterValue === mode[1])?.limit ?? [])[0] ?? limit
    const [name, value] = mode
    const held = unit?.family.held?.(unit, [
      { name, value },
      { name: 'tempSetting', value: temperature },
    ])
    return !!own && Number(temperature) >= Number(own.min) && Number(temperature) <= Number(own.max) && !held
  }
  /** temperatures that were set before */
  const earlier = new Set<string>()
  return {
    set({ name, before, after, nid }) {
      const [old, now, mode] = [before.get('tempSetting'), after.get('tempSetting'), after.get(name)]
      if (old) earlier.add(old)
      if (!MODES.includes(name)) return void (now && earlier.add(now))
      if (!mode || !old || !now || earlier.has(now)) return undefined
      if (!takes([name, mode], old, nid === undefined ? undefined : units.get(nid))) return undefined
      return `${name}=${mode} was chosen, and made ${now} ℃ of ${old} ℃`
    },
  }
}
