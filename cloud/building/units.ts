import type { GroupNode } from '../../src/api/calls/devices'
import { now } from '../core/clock'
import { groupedBy } from '../core/keep'
import { families, has, knows, mainFamily } from '../model/machines'
import type { Building, Family, FamilyId, Group, Settings, Site, Unit, Words } from '../model/machines'

/** The unit that an id means. Heat pumps are also told by their control system, "s…", or by a pump behind them, "n…-h3.2". */
export const nidOf = (id: unknown) =>
  String(id)
    .replace(/^s(?=\d)/, 'n')
    .replace(/\.\d+$/, '')

const buildings = new Map<string, Building>()
export const forgetBuildings = () => buildings.clear()
export const forgetBuilding = (siteId: string) => buildings.delete(siteId)
/** Only the buildings that exist by now: each is made at the first call about its project. */
export const knownBuildings = () => buildings.values()

/** The Chinese word where the site has a Chinese name, otherwise the English one. */
export const named = (site: Site, words: Words) => words[/\p{Script=Han}/u.test(site.name) ? 1 : 0]

/** Calls name a group without its project, so each project has a range of ids of its own. */
export const firstGroup = (site: Site) => Number(site.id) * 10_000
export const siteIdOfGroup = (id: unknown) => String(Math.floor(Number(id) / 10_000))

/** The building of a project. It is made at the first call about it, and is always the same one. */
export function buildingOf({ only: _, ...site }: Site): Building {
  const known = buildings.get(site.id)
  if (known) return known
  const made: Building = {
    site,
    main: mainFamily[site.kind],
    since: now(),
    units: new Map(),
    groups: new Map(),
    systems: [],
  }
  buildings.set(site.id, made)
  for (const [id, many] of Object.entries(site.holds)) families.get(id as FamilyId)!.fill(made, many)
  return made
}

/** The name of a group, with those above it where another group is called the same. */
export function placeName(groups: Building['groups'], id: number): string | undefined {
  const group = groups.get(id)
  if (!group || ![...groups.values()].some((one) => one !== group && one.name === group.name)) return group?.name
  const above = placeName(groups, group.parentId)
  return above ? `${above} ${group.name}` : group.name
}

/** Everything that can fail: the listed units, and the outdoor units behind them. */
export const machinesOf = ({ units, systems }: Pick<Building, 'units' | 'systems'>): Unit[] => [
  ...units.values(),
  ...systems.flatMap(({ outdoor }) => outdoor ?? []),
]
export const machineOf = ({ units, systems }: Building, nid: string): Unit | undefined =>
  units.get(nid) ?? systems.find(({ outdoor }) => outdoor?.nid === nid)?.outdoor

const HALF_HOUR = 1_800_000
/**
 * The temperature of a unit's room or water. It drifts towards the set one or, while the unit is off, to that around
 * it.
 */
export function warmthOf(unit: Unit, time = now()): number {
  const aim = unit.family.aim(unit)
  return aim + (unit.from - aim) * Math.exp(-Math.max(0, time - unit.since) / HALF_HOUR)
}
export const tenths = (value: number) => Math.round(value * 10) / 10

/** The first settings of a machine. Switches that its type lacks are "0". */
export function firstSettings(abilities: Family['abilities'], type: string, dice: (what: string) => number): Settings {
  const settings: Settings = {}
  for (const [name, ability] of Object.entries(abilities)) {
    const { first, labels, more, sets, readOnly } = ability
    if (sets || readOnly) continue
    const isOff = !has(ability, type) && labels?.some(([value]) => value === '0')
    const value = typeof first === 'function' ? first(dice, settings, type) : first
    settings[name] = isOff ? '0' : (value ?? labels?.[0]?.[0] ?? String(more?.limit?.min ?? ''))
  }
  return settings
}

/** The settings that a command changes, with their new values. A unit does not listen to what its type lacks. */
export const settingsBy = (unit: Unit, controls: readonly { name: string; value: string | number }[]): Settings =>
  Object.fromEntries(
    controls.flatMap(({ name, value }) => {
      if (!knows(unit, name)) return []
      const ability = unit.family.abilities[name]
      const set = [ability?.sets ?? name, String(ability?.as ?? value)]
      return ability?.ousts && String(value) === '1' ? [set, [ability.ousts, '0']] : [set]
    }),
  )

type Changed = (unit: Unit, time: number) => void
const listeners: Changed[] = []
/** Registers a listener that is called after the settings of a unit have changed. */
export const whenChanged = (changed: Changed) => listeners.push(changed)

export function change(unit: Unit, controls: readonly { name: string; value: string | number }[], time = now()) {
  unit.from = warmthOf(unit, time)
  unit.since = time
  Object.assign(unit.settings, settingsBy(unit, controls))
  unit.family.obeyed?.(unit, controls, time)
  for (const changed of listeners) changed(unit, time)
}

export const wordsOf = (unit: Unit) => (unit.words ??= `${unit.name}\n${unit.number}`.toLowerCase())
export function rename(unit: Unit, name: string) {
  unit.name = name
  unit.words = undefined
}
/** A unit carries its number until somebody names it. */
export const isNamed = ({ name, number }: Unit) => name !== number

/** What is out of order with a unit now; level "4" is only a warning. */
export const faultOf = ({ wear }: Unit) => wear.now()

/** "0" offline, "1" running, "2" fault, "3" off */
export function statusOf(unit: Unit): string {
  if (unit.offline) return '0'
  const fault = faultOf(unit)
  if (fault && fault.level !== '4') return '2'
  return unit.settings.onOff === '1' ? '1' : '3'
}

/** A building with the machines and groups of one sort alone. */
export function partOf(building: Building, family: FamilyId = building.main): Building {
  if (Object.keys(building.site.holds).every((id) => id === family)) return building
  return {
    ...building,
    units: new Map([...building.units].filter(([, unit]) => unit.family.id === family)),
    groups: new Map([...building.groups].filter(([, group]) => group.family === family)),
  }
}

/**
 * The groups as a tree with their units. With `loose`, units that stand beside groups get a node of their own:
 * -1 for those without any group, otherwise the id of their group below 0.
 */
export function tree({ groups, units }: Building, loose: boolean, looseName = 'Ungrouped'): GroupNode[] {
  const unitsIn = groupedBy(units.values(), ({ groupId }) => groupId)
  const groupsIn = groupedBy(groups.values(), ({ parentId }) => parentId)
  const devices = (id: number) =>
    (unitsIn.get(id) ?? []).map((unit) => ({
      deviceNid: unit.nid,
      deviceName: unit.name,
      ...(unit.family.id === 'AC_FCU' && { name: unit.name }),
      deviceSn: unit.number,
      vrfIndoorTypeName: unit.type.name,
    }))
  const looseNode = (id: number, parentId: number, level: number): GroupNode => {
    const own = devices(parentId)
    return { id, parentId, level, name: looseName, children: [], groupDeviceDtoList: own, deviceTotal: own.length }
  }
  const unnamed = (id: number): boolean =>
    (unitsIn.get(id) ?? []).some((unit) => !isNamed(unit)) || (groupsIn.get(id) ?? []).some((one) => unnamed(one.id))
  const node = (group: Group): GroupNode => {
    const children = (groupsIn.get(group.id) ?? []).map(node)
    const apart = loose && children.length > 0 && unitsIn.has(group.id)
    if (apart) children.unshift(looseNode(-group.id, group.id, group.level + 1))
    const own = apart ? [] : devices(group.id)
    const { family: _, ...shown } = group
    return {
      ...shown,
      code: String(group.id),
      ...(group.level === 1 && { needAiRename: unnamed(group.id) }),
      children,
      groupDeviceDtoList: own,
      deviceTotal: own.length + children.reduce((sum, one) => sum + (one.deviceTotal ?? 0), 0),
    }
  }
  const roots = (groupsIn.get(0) ?? []).map(node)
  return loose && unitsIn.has(0) ? [looseNode(-1, 0, 1), ...roots] : roots
}
