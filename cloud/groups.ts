/*
 * Answers the calls that make, rename, sort, fill and delete a project's groups, name units after
 * them, and keep templates with names for the levels. Groups live in building.groups, a Map whose
 * order is also the order of siblings; parentId makes them a tree and unit.groupId ties a unit to
 * one group, with 0 for none in both. Handlers that change groups or units find them first, then
 * check the caller's right, and write last, so a refusal there changes nothing. Templates are held
 * apart from buildings, under the caller's company or session.
 */
import type { UnitRef } from '../src/api/calls/devices'
import type { GroupTemplate } from '../src/api/calls/groups'
import { matching } from './building/filter'
import { groupFor, nameIn, unitsFor } from './building/find'
import { mayChangeAll } from './building/rights'
import { buildingOf, isNamed, rename } from './building/units'
import type { Building, Group, Unit } from './model/machines'
import { listIn, refuse, say, serve, type Call } from './core/serve'
import { membershipOf, tenants } from './people'
import { buildingFor, needsFor, siteOf } from './projects'
import { keepUnits } from './schedules/timetable'

/**
 * The refusal in add spells this number out in words, so the two change together.
 */
const DEEPEST = 5

/**
 * Without a parentId the group stands on level 1. A parent is looked up within the building's own
 * site, and a child of a level 5 group is refused.
 */
export function add(
  call: Call,
  building: Building,
  parentId: unknown,
  name: unknown,
  area?: string,
  sort = building.main,
): Group {
  const text = nameIn(call, name)
  const [parent] = parentId ? groupFor(call, parentId, building.site.id) : []
  const level = (parent?.level ?? 0) + 1
  if (level > DEEPEST) refuse(say(call, 'Groups go down to five levels', '分组最多五级'))
  // Ids grow from a base of the site: 1007 gives 10072000, so its first added group is 10072001
  // unless a higher id is already there.
  const id = Math.max(Number(building.site.id) * 10_000 + 2000, building.lastGroup ?? 0, ...building.groups.keys()) + 1
  // A child takes the family of its parent, so sort counts for top groups alone; move later
  // compares units with this family.
  const family = parent?.family ?? sort
  const group = { family, id, parentId: parent?.id ?? 0, level, name: text, area }
  building.lastGroup = id // a deleted group's id is never given again
  building.groups.set(id, group)
  return group
}

const childrenOf = ({ groups }: Building, id: number) => [...groups.values()].filter(({ parentId }) => parentId === id)
const withBelow = (building: Building, group: Group): Group[] => [
  group,
  ...childrenOf(building, group.id).flatMap((one) => withBelow(building, one)),
]

/** Takes away a group with all below it; its units stand without a group then. */
export function dissolve(building: Building, group: Group) {
  // The ids are gathered before anything is deleted, because withBelow finds the lower groups
  // through the same Map.
  const gone = new Set(withBelow(building, group).map(({ id }) => id))
  // The timetable is told while the units still carry their groupId and the groups are still in
  // the Map.
  keepUnits(building, new Set(Array.from(gone, String)))
  for (const unit of building.units.values()) if (gone.has(unit.groupId)) unit.groupId = 0
  for (const id of gone) building.groups.delete(id)
}

export function move(call: Call, building: Building, groupId: unknown, units: readonly Unit[]) {
  const [group] = groupFor(call, groupId, building.site.id)
  if (!units.length) refuse(say(call, 'No unit is chosen', '没有选中设备'))
  // One unit of another family refuses the whole move, so units are never moved in part.
  if (units.some(({ family }) => family.id !== group.family))
    refuse(say(call, 'This group is for machines of another kind', '该分组不适用于此类设备'))
  needsFor(call, units, 'changeGroups')
  for (const unit of units) unit.groupId = group.id
  return true
}
const listed = (call: Call, projectId: string, devices: readonly UnitRef[] | null | undefined) =>
  unitsFor(
    call,
    listIn(call, devices).map(({ nid }) => nid),
    projectId,
  )

const edit = (call: Call, ask: { id: string | number; name: string; area?: string | number }) => {
  const [group, { site }] = groupFor(call, ask.id)
  mayChangeAll(call, 'changeGroups', site)
  group.name = nameIn(call, ask.name)
  // An area that is left out keeps the old one, while 0 is stored as the text "0".
  if (ask.area !== undefined) group.area = String(ask.area)
  return true
}

/** Gives units one name with running numbers, and leaves out the numbers that other units have. */
function numberAll(building: Building, units: readonly Unit[], name: string) {
  const own = new Set(units)
  // The units being named do not block each other, so naming the same units again with the same
  // name gives the same numbers.
  const taken = new Set([...building.units.values()].flatMap((unit) => (own.has(unit) ? [] : unit.name)))
  let number = 1
  for (const unit of units) {
    // With Hall-2 held by another unit, three units become Hall-1, Hall-3 and Hall-4. The number
    // is raised after each use, so no two of them share one.
    while (taken.has(`${name}-${number}`)) number++
    rename(unit, `${name}-${number++}`)
  }
}

/** The name of a template, then what it calls the three upper levels of groups. */
const BUILT_IN: readonly [en: string, cn: string][] = [
  ['Standard, Building, Floor, Room', '默认模板,栋,层,室'],
  ['Factory, Hall, Section, Line', '工厂,厂房,车间,产线'],
  ['School, Building, Floor, Class', '学校,教学楼,层,教室'],
  ['Hospital, Building, Ward, Room', '医院,楼,病区,病房'],
]

/** Templates for the names of the three upper levels. Each company has a list of its own, and has selected one. */
const templates = new WeakMap<object, GroupTemplate[]>()
/**
 * Gives the same list and the same template objects on each call for one owner; only the words of
 * the built-in ones are written again. setDefaultTmp and the removal compare objects and rely on
 * this. A caller without a known company gets a list tied to the session.
 */
function templatesOf(call: Call): GroupTemplate[] {
  const owner = tenants.get(call.person.currentTenantId) ?? call.session
  const known = templates.get(owner) ?? []
  templates.set(owner, known)
  // the built-in ones are in the caller's language, so each call writes them anew
  BUILT_IN.forEach((told, i) => {
    // The space after the comma is optional since the Chinese texts have none. "Factory, Hall,
    // Section, Line" gives the template name Factory and the levels Hall, Section and Line.
    const [templateName = '', levelOne = '', levelTwo = '', levelThree = ''] = say(call, ...told).split(/, ?/)
    const words = { templateName, levelOne, levelTwo, levelThree }
    // The id and the selected mark are set only when the entry is first made, with the first one
    // selected; later calls leave a changed selection alone.
    known[i] = Object.assign(known[i] ?? { id: String(i + 1), default: true, selected: !i }, words)
  })
  return known
}
const templateOf = (call: Call, id: unknown) =>
  templatesOf(call).find((one) => one.id === String(id)) ??
  refuse(say(call, 'There is no such template', '模板不存在'), 404)
/** Templates count for the whole company, so only those who run it change them. */
function companyOnly(call: Call) {
  if (!membershipOf(call.person)?.admin)
    refuse(say(call, 'Only who runs the company may do this', '仅企业管理员可操作'), 403)
}
/**
 * A missing third level becomes empty text, which on an update also clears an older name.
 */
const wordsIn = (call: Call, ask: Pick<GroupTemplate, 'templateName' | 'levelOne' | 'levelTwo' | 'levelThree'>) => ({
  templateName: nameIn(call, ask.templateName),
  levelOne: nameIn(call, ask.levelOne),
  levelTwo: nameIn(call, ask.levelTwo),
  levelThree: ask.levelThree ? nameIn(call, ask.levelThree) : '', // the third level is optional
})

serve({
  app_addGroup({ name, projectId, parentId }, call) {
    const site = siteOf(call, projectId)
    mayChangeAll(call, 'changeGroups', site)
    return add(call, buildingOf(site), parentId, name).id
  },
  app_editGroup: (ask, call) => edit(call, ask),
  updateGroup: (ask, call) => edit(call, ask),
  deleteGroup(ids, call) {
    const found = listIn(call, ids).map((id) => groupFor(call, id))
    // Rights are checked for the whole list before the first group goes, as the ids may belong to
    // different projects.
    for (const [, { site }] of found) mayChangeAll(call, 'changeGroups', site)
    // A list may name a group and one below it. The second is then already out of the Map, but
    // found still holds its object, and deleting it again does nothing.
    for (const [group, building] of found) dissolve(building, group)
    return true
  },
  postGroupSort(ids, call) {
    const [first, building] = groupFor(call, listIn(call, ids)[0])
    mayChangeAll(call, 'changeGroups', building.site)
    // All chosen groups must be in the building of the first one and share its parent; an id given
    // twice counts once.
    const chosen = [...new Set(ids)].map((id) => groupFor(call, id, building.site.id)[0])
    if (chosen.some(({ parentId }) => parentId !== first.parentId))
      refuse(say(call, 'These groups are not on one level', '这些分组不在同一级'))
    // a group that somebody added meanwhile stands last
    const rest = childrenOf(building, first.parentId).filter((group) => !chosen.includes(group))
    // Setting a key that a Map already has keeps its old place, so each group is deleted first and
    // then goes to the end. Siblings A, B, C sorted by [C, A] end as C, A, B.
    for (const group of [...chosen, ...rest]) {
      building.groups.delete(group.id)
      building.groups.set(group.id, group)
    }
    return true
  },
  app_removeDeviceToGroup: ({ devices, projectId, groupId }, call) =>
    move(call, buildingOf(siteOf(call, projectId)), groupId, listed(call, projectId, devices)),
  associatedExistedGroup({ devices, projectId, groupId, deviceQry }, call) {
    // an empty filter must not mean all units
    const all = !devices?.length && Object.keys(deviceQry ?? {}).length > 0
    const units = all ? matching(buildingFor(call, projectId), deviceQry!) : listed(call, projectId, devices)
    return move(call, buildingOf(siteOf(call, projectId)), groupId, units)
  },

  app_smartRename({ projectId, groupId }, call) {
    const building = buildingOf(siteOf(call, projectId))
    const chosen = listIn(call, groupId).map((id) => groupFor(call, id, projectId)[0])
    // Only units directly in a group are taken, not those in groups below it, and units that
    // already have a name keep it.
    const waiting = chosen.map(({ id }) =>
      [...building.units.values()].filter((unit) => unit.groupId === id && !isNamed(unit)),
    )
    mayChangeAll(call, 'nameUnits', building.site)
    for (const [i, units] of waiting.entries()) {
      const path: string[] = []
      // Climbs to the top group, whose parentId 0 finds nothing and ends the loop. Room in Floor
      // in Tower gives Tower-Floor-Room, and its first unit Tower-Floor-Room-1.
      for (let group: Group | undefined = chosen[i]; group; group = building.groups.get(group.parentId))
        path.unshift(group.name)
      numberAll(building, units, path.join('-'))
    }
    return true
  },
  app_deivceReName({ nidList, deviceName, projectId }, call) {
    const units = unitsFor(call, nidList, projectId)
    needsFor(call, units, 'nameUnits')
    const name = nameIn(call, deviceName)
    // A single unit gets the bare name, several get it with numbers.
    if (units.length === 1) rename(units[0]!, name)
    else numberAll(buildingOf(siteOf(call, projectId)), units, name)
    return true
  },

  addGroup({ projectId, levelOne, levelTwo, levelThree }, call) {
    const site = siteOf(call, projectId)
    mayChangeAll(call, 'changeGroups', site)
    const levels = [levelOne, levelTwo, levelThree].flatMap((one) => one ?? [])
    for (const { groupName } of levels) nameIn(call, groupName) // checks all names before the first group is made
    // Only the first entry's parentId is read; after that each new group is the parent of the
    // next, so Hall, Section, Line become a chain three deep.
    let parentId: unknown = levels[0]?.parentId
    for (const { groupName, area } of levels)
      parentId = add(call, buildingOf(site), parentId, groupName, area === undefined ? undefined : String(area)).id
    return true
  },
  queryGroup({ level, name, projectId }, call) {
    // Without a name the wanted text is empty, which every name includes, so the level alone
    // decides.
    const wanted = String(name ?? '').toLowerCase()
    return [...buildingFor(call, projectId).groups.values()]
      .filter((group) => group.level === Number(level) && group.name.toLowerCase().includes(wanted))
      .map((group) => ({ groupId: group.id, groupName: group.name, unit: '' }))
  },

  // One template is selected at all times: the first at the start, then the one chosen, and the
  // first again when the selected one is removed.
  getDefaultTmp: (_ask, call) => templatesOf(call).find(({ selected }) => selected)!,
  getGroupListTemplate: (_ask, call) => templatesOf(call),
  addGroupListTemplate(ask, call) {
    companyOnly(call)
    const list = templatesOf(call)
    // New templates are added at the end, so the last id is the highest; after the four built-in
    // ones comes "5".
    const id = String(Number(list.at(-1)!.id) + 1)
    list.push({ id, ...wordsIn(call, ask), default: false, selected: false })
    return id
  },
  updateGroupTemplate(ask, call) {
    companyOnly(call)
    const template = templateOf(call, ask.id)
    // Here default means built in, not selected. templatesOf would write over a changed built-in
    // name on the next call.
    if (template.default) refuse(say(call, 'This template stays as it is', '默认模板不可修改'))
    Object.assign(template, wordsIn(call, ask))
    return true
  },
  setDefaultTmp(ask, call) {
    companyOnly(call)
    const chosen = templateOf(call, ask.id)
    for (const one of templatesOf(call)) one.selected = one === chosen
    return true
  },
  removeGroupListTemplate(ask, call) {
    companyOnly(call)
    const template = templateOf(call, ask.id)
    if (template.default) refuse(say(call, 'This template stays as it is', '默认模板不可删除'))
    const list = templatesOf(call)
    list.splice(list.indexOf(template), 1)
    // Built-in templates cannot be removed, so the first entry is there to take over the
    // selection.
    if (template.selected) list[0]!.selected = true
    return true
  },
})
