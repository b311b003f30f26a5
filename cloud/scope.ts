import type { Building, Group } from './model/machines'

/** A building as somebody sees it who reaches only some of its devices. The devices themselves are the same. */
export function narrowed(building: Building, only: ReadonlySet<string> | undefined): Building {
  if (!only) return building
  const units = new Map([...building.units].filter(([nid]) => only.has(nid)))
  const held = new Set<Group>()
  const systems = new Set<string>()
  for (const { groupId, systemId } of units.values()) {
    systems.add(systemId)
    for (let group = building.groups.get(groupId); group; group = building.groups.get(group.parentId)) held.add(group)
  }
  return {
    ...building,
    units,
    groups: new Map([...building.groups].filter(([, group]) => held.has(group))),
    systems: building.systems.flatMap(({ outdoor, ...system }) => {
      if (!systems.has(system.nid)) return []
      return outdoor && only.has(outdoor.nid) ? { ...system, outdoor } : system
    }),
  }
}
