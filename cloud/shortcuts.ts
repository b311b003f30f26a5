/*
 * Keeps the shortcuts of each project in memory and answers the calls that list, run, change,
 * delete and sort them. A project gets its shelf, with the built-in shortcuts, when it is first
 * needed. Calls that name a shortcut go through `found`, which looks only in what `seen` shows the
 * caller; changes go through `changeable`, which also asks for rights over all its units. New
 * content passes `draftOf` before the shelf is touched, so a refusal leaves everything as it was.
 * Shelves belong to the site and are shared, while the order belongs to the person.
 */
import type { ControlItem } from '../src/api/calls/control'
import type { QuickControl, QuickControlForm } from '../src/api/calls/shortcuts'
import { countNameLength } from '../src/utils/names'
import { command } from './building/commands'
import { families, type Building, type Settings, type Unit, type Site } from './model/machines'
import { matching } from './building/filter'
import { nidsIn } from './building/find'
import { mayCommand } from './building/rights'
import { buildingOf, named, tree } from './building/units'
import { keptIn } from './core/keep'
import { allowed, listIn, refuse, say, serve, type Call } from './core/serve'
import { tenants, type Person } from './people'
import { buildingFor, projectRow, siteOf, sites } from './projects'
import { narrowed } from './scope'

interface Shortcut {
  id: number
  name: string
  icon: string
  remark: string
  /**
   * Whether the shortcut itself is switched on, not what it does to units: 设备全关 is ON here while
   * its command `onOff` is '0'.
   */
  onOff: 'ON' | 'OFF'
  summary: string
  controls: readonly ControlItem[]
  /** without them it is one of the two that every project has, for all its units */
  nids?: readonly string[]
}
/**
 * The id is missing because `put` gives it.
 */
type Draft = Omit<Shortcut, 'id'>

interface Shelf {
  /** in the order in which they were made */
  list: Shortcut[]
  /**
   * Only rises, also after a deletion, so the shelf does not give a number twice.
   */
  next: number
}
/** by the site, since people who reach only some devices get a building object of their own */
const shelves = new WeakMap<Site, Shelf>()
/** Calls name a shortcut without its project, so its id begins with it. */
const IDS = 1_000_000
const siteIdOf = (id: unknown) => Math.floor(Number(id) / IDS)
const MOST = 1000

const POWER = 'icon-开关机'
/**
 * Turns { onOff: '1', runMode: '2' } into [{ name: 'onOff', value: '1' }, { name: 'runMode',
 * value: '2' }], in the order of the keys.
 */
const itemsOf = (settings: Settings) => Object.entries(settings).map(([name, value]) => ({ name, value }))

/** The shortcuts that a new building has. */
function firstOf(building: Building): Draft[] {
  const plain = { icon: POWER, remark: '', onOff: 'ON' as const }
  const cool = { onOff: '1', runMode: '2', tempSetting: '26' }
  const nids = matching(building, {}).map(({ nid }) => nid)
  const own: Draft[] = [
    {
      ...plain,
      name: named(building.site, ['Lunch break', '午休']),
      icon: 'icon-节能',
      summary: 'ON | Cool | Set temperature 26℃',
      controls: itemsOf(cool),
      nids: nids.slice(0, 12),
    },
    {
      ...plain,
      name: named(building.site, ['Weekend', '周末']),
      onOff: 'OFF',
      summary: 'OFF',
      controls: itemsOf({ onOff: '0' }),
      nids: nids.slice(0, 40),
    },
  ]
  // The first two have no `nids`, which makes them built-in. The other two come only if the site
  // holds something, has units, and its main family knows the scene 'quick'.
  return [
    { ...plain, name: '设备全开', summary: 'ON', controls: itemsOf({ onOff: '1' }) },
    { ...plain, name: '设备全关', summary: 'OFF', controls: itemsOf({ onOff: '0' }) },
    ...(Object.keys(building.site.holds).length && nids.length && families.get(building.main)!.scenes.includes('quick')
      ? own
      : []),
  ]
}

/** The order in which somebody has put the shortcuts of a project, by their ids. */
const orders = new WeakMap<Person, Map<string, readonly number[]>>()
/**
 * Without an order of their own, people get the list of the shelf itself and not a copy, so
 * callers must not change it.
 */
function inOrder({ person }: Call, { id: siteId }: Site, list: readonly Shortcut[]): readonly Shortcut[] {
  const order = orders.get(person)?.get(siteId)
  // A shortcut that the order does not know, such as one made later, goes to the end.
  const place = ({ id }: Shortcut) => (order!.includes(id) ? order!.indexOf(id) : Infinity)
  // Equal places are caught first because Infinity - Infinity is NaN. The sort is stable, so
  // unknown ones stay in the order in which they were made: with the order [5, 2], the ids 1, 2,
  // 5, 6 become 5, 2, 1, 6.
  return order ? list.toSorted((a, b) => (place(a) === place(b) ? 0 : place(a) - place(b))) : list
}

function shelfOf({ site }: Building): Shelf {
  const known = shelves.get(site)
  if (known) return known
  const made: Shelf = { list: [], next: 1 }
  shelves.set(site, made)
  // Takes the whole building and not the one passed in, which may be narrowed to the caller's
  // devices. Otherwise the first person to ask would decide which units the shortcuts command for
  // everybody.
  for (const draft of firstOf(buildingOf(site))) put(made, site, draft)
  return made
}
function put(shelf: Shelf, site: Site, draft: Draft): Shortcut {
  // The id stands after the spread, so nothing in the draft can replace it.
  const shortcut = { ...draft, id: Number(site.id) * IDS + shelf.next++ }
  shelf.list.push(shortcut)
  return shortcut
}

/** The units that it commands, as far as they still stand in the building. */
const unitsOf = ({ nids }: Pick<Shortcut, 'nids'>, building: Building): Unit[] =>
  nids ? nids.flatMap((nid) => building.units.get(nid) ?? []) : matching(building, {})

/** What the caller sees of a project: the devices that they reach, and the shortcuts that command one of these. */
function seen(call: Call, projectId: unknown): { building: Building; list: readonly Shortcut[] } {
  const { id, only } = siteOf(call, projectId)
  const building = buildingFor(call, id)
  // A narrowed building still leads to the shared shelf, since that is kept by the site.
  const list = inOrder(call, building.site, shelfOf(building).list)
  // For somebody with limited reach, `building` holds only their units, so a shortcut without one
  // of these is hidden. The built-in ones stay. Who reaches everything also sees shortcuts whose
  // units are all gone.
  return { building, list: only ? list.filter((one) => !one.nids || unitsOf(one, building).length) : list }
}

/**
 * Without a project the id tells it. With one, an id from another project is not in the list and
 * is refused.
 */
function found(call: Call, id: unknown, projectId: unknown = siteIdOf(id)) {
  const { building, list } = seen(call, projectId)
  const shortcut = list.find((one) => one.id === Number(id))
  // Unknown and hidden shortcuts get the same answer, so it does not tell which ids exist.
  return { shortcut: shortcut ?? refuse(say(call, 'There is no such shortcut', '快捷控制不存在'), 404), building }
}

/** An entry on the home screen of a phone is tapped whatever company its user works for at the moment. */
function wherever(call: Call, id: unknown): Call {
  const { person } = call
  const tenantId = sites.get(String(siteIdOf(id)))?.tenantId
  // For an unknown id `tenantId` is undefined and no membership fits, so the call stays as it is
  // and `found` decides.
  const own = tenantId !== person.currentTenantId && person.memberships.some((one) => one.tenantId === tenantId)
  // A copy, so the person's chosen company does not change. The copy has no entry in `orders`,
  // which makes no difference when one shortcut is looked up by its id.
  return own ? { ...call, person: { ...person, currentTenantId: tenantId! } } : call
}

/** Refuses who does not reach all devices of a shortcut, or may not give them its commands. */
function mayChange(call: Call, shortcut: Shortcut, reach: Building) {
  // The units come from the whole building, because `reach` may be narrowed and would leave out
  // the very units that have to stop the change.
  const units = unitsOf(shortcut, buildingOf(reach.site))
  if (!units.every(({ nid }) => reach.units.has(nid)))
    refuse(
      say(call, 'This shortcut also commands devices that you do not reach', '该快捷控制还控制您无权限的设备'),
      403,
    )
  mayRun(call, shortcut, units)
}
/**
 * Without commands there is nothing to check, so such a shortcut can still be listed and opened.
 */
const mayRun = (call: Call, { controls }: Shortcut, units: readonly Unit[]) =>
  controls.length && mayCommand(call, controls, units)
function changeable(call: Call, id: unknown, projectId?: unknown) {
  const { shortcut, building } = found(call, id, projectId)
  mayChange(call, shortcut, building)
  return { shortcut, building }
}

function told(call: Call, shortcut: Shortcut, building: Building): QuickControl {
  // `controls` and `nids` are not told as they are: `context` and `deviceNids` below take their
  // place.
  const { controls, nids, ...rest } = shortcut
  // Serves as both `isAll` and `origin`. The units below are only those in the caller's building,
  // and `editable` is the check for a change, with a refusal turned into false.
  const always = nids ? 0 : 1
  return {
    ...rest,
    projectId: building.site.id,
    isAll: always,
    origin: always,
    editable: allowed(() => mayChange(call, shortcut, building)),
    deviceNids: unitsOf(shortcut, building).map(({ nid }) => nid),
    context: JSON.stringify(controls),
  }
}

const onOffIn = (call: Call, value: unknown) =>
  value === 'ON' || value === 'OFF' ? value : refuse(say(call, 'It is either ON or OFF', '状态无效'))

function nameIn(call: Call, name: unknown, { list }: Shelf, old?: Shortcut): string {
  if (typeof name !== 'string' || !name.trim()) return refuse(say(call, 'Please enter a name', '请输入名称'))
  if (countNameLength(name) > 20) refuse(say(call, 'This name is too long', '名称过长'))
  // `old` is left out so that a shortcut can be saved under its own name. The list is the whole
  // shelf, so a name also counts as taken if the caller cannot see its shortcut.
  if (list.some((one) => one !== old && one.name === name))
    refuse(say(call, 'There is a quick control with this name', '该项目已存在同名快捷控制'))
  return name
}

/**
 * As texts, 1 and '1' are the same power. Without such a command the result is the text
 * 'undefined', so two lists without it are equal as well.
 */
const powerIn = (controls: readonly ControlItem[]) => String(controls.find(({ name }) => name === 'onOff')?.value)

/** A shortcut as it was sent, once everything in it has been checked. What was not sent stays as it is. */
function draftOf(call: Call, ask: Partial<QuickControlForm>, building: Building, old?: Shortcut): Draft {
  // True only when a built-in shortcut is changed; for a new one `old` is undefined.
  const always = old && !old.nids
  // An empty list counts as sent and takes all commands away; only null or undefined keeps the old
  // ones.
  const controls = ask.propertyList ?? old?.controls ?? []
  // A built-in shortcut keeps `nids` undefined whatever devices are sent, and so stays one for all
  // units. Another keeps its old units if none are sent.
  const draft: Draft = {
    name: nameIn(call, ask.name ?? old?.name, shelfOf(building), old),
    icon: String(ask.icon ?? old?.icon ?? POWER),
    remark: String(ask.remark ?? old?.remark ?? ''),
    onOff: onOffIn(call, ask.onOff ?? old?.onOff ?? 'ON'),
    summary: String(ask.summary ?? old?.summary ?? ''),
    controls: controls.map(({ name, value }) => ({ name, value: String(value) })),
    nids: always ? undefined : old && !ask.deviceNids ? old.nids : nidsIn(call, ask.deviceNids, building),
  }
  // Only letters may follow the dash: 'icon-制热' passes, 'icon-1' does not.
  if (!/^icon-\p{L}+$/u.test(draft.icon)) refuse(say(call, 'Please choose an icon', '请选择图标'))
  if (countNameLength(draft.remark) > 100) refuse(say(call, 'This remark is too long', '备注过长'))
  if (draft.summary.length > 1000) refuse(say(call, 'This summary is too long', '指令描述过长')) // all load it with the list
  // Its remark, summary, own `onOff` and commands other than power can still change.
  if (always && (draft.name !== old.name || draft.icon !== old.icon || powerIn(controls) !== powerIn(old.controls)))
    refuse(
      say(call, 'Name, icon and power of this shortcut stay as they are', '系统快捷控制的名称、图标和开关机不可修改'),
    )
  const units = unitsOf(draft, building)
  if (new Set(units.map(({ family }) => family)).size > 1)
    refuse(say(call, 'Please choose units of one type', '请选择同一类型的机组'))
  if (controls.length) mayCommand(call, controls, units) // one without a command can be saved, but not run
  return draft
}

serve({
  postQuickControlList({ projectId, onOff }, call) {
    const { building, list } = seen(call, projectId)
    // Shortcuts that the caller may not run are left out silently instead of failing the whole
    // list.
    return list
      .filter((one) => (!onOff || one.onOff === onOff) && allowed(() => mayRun(call, one, unitsOf(one, building))))
      .map((one) => told(call, one, building))
  },
  postQuickControlGetById({ quickControlId }, asked) {
    const call = wherever(asked, quickControlId)
    const { shortcut, building } = found(call, quickControlId)
    const units = unitsOf(shortcut, building)
    mayRun(call, shortcut, units)
    const near = narrowed(building, new Set(units.map(({ nid }) => nid)))
    // Project and company are added only if `wherever` had to switch to another company, which is
    // seen from the call being a new object.
    return {
      ...told(call, shortcut, building),
      deviceSns: units.map(({ number }) => number),
      deviceTree: tree(near, true, say(call, 'Ungrouped', '未分组')),
      ...(call !== asked && {
        project: projectRow(call, building.site),
        company: tenants.get(building.site.tenantId)?.name,
      }),
    }
  },
  postQuickControlAction({ quickControlId }, asked) {
    const call = wherever(asked, quickControlId)
    const { shortcut, building } = found(call, quickControlId)
    const units = unitsOf(shortcut, building)
    if (!units.length) refuse(say(call, 'This shortcut has no units', '该快捷控制没有设备'))
    // Asks directly and not through `mayRun`, which would let a shortcut without commands pass.
    mayCommand(call, shortcut.controls, units)
    command({ kind: 'shortcut', units, controls: shortcut.controls, of: shortcut.name })
    return true
  },
  postQuickControlAdd(ask, call) {
    const building = buildingFor(call, ask.projectId)
    const shelf = shelfOf(building)
    // Counts the whole shelf, with the built-in shortcuts and those that the caller does not see.
    if (shelf.list.length >= MOST) refuse(say(call, 'This project has 1,000 shortcuts', '快捷控制已达上限'))
    // The draft is checked before `put` runs, so a refused one uses up no number.
    return told(call, put(shelf, building.site, draftOf(call, ask, building)), building)
  },
  postQuickControlUpdate(ask, call) {
    const { shortcut, building } = changeable(call, ask.id, ask.projectId)
    // Changes the object in place, so it keeps its id and its place on the shelf.
    Object.assign(shortcut, draftOf(call, ask, building, shortcut))
    return true // with an id the app would take it for a new one
  },
  postQuickControlSetOnOff({ projectId, id, onOff }, call) {
    changeable(call, id, projectId).shortcut.onOff = onOffIn(call, onOff)
    return null
  },
  postQuickControlDelete(ids, call) {
    // All ids are checked before the first shortcut goes, so one refusal keeps them all.
    const gone = listIn(call, ids).map((id) => changeable(call, id))
    if (gone.some(({ shortcut }) => !shortcut.nids))
      refuse(say(call, 'This shortcut belongs to every project', '系统快捷控制不可删除'))
    for (const { shortcut, building } of gone) {
      // Looked up for each one, as the ids may belong to several projects.
      const shelf = shelfOf(building)
      shelf.list = shelf.list.filter((one) => one !== shortcut)
    }
    return true
  },
  postQuickControlSort(ids, call) {
    // The first id decides the project, and an id from another one is then not found.
    const projectId = siteIdOf(listIn(call, ids)[0])
    // Doubled ids are dropped, so there are exactly as many shortcuts as places to fill below.
    const chosen = [...new Set(ids.map(Number))].map((id) => found(call, id, projectId).shortcut)
    const { building, list } = seen(call, projectId)
    const next = chosen.values()
    // Places of named shortcuts are filled in the order sent, the others stay. From A, B, C, D the
    // call [D, A] makes D, B, C, A.
    const order = list.map((one) => (chosen.includes(one) ? next.next().value! : one).id)
    keptIn(orders, call.person, () => new Map<string, readonly number[]>()).set(building.site.id, order)
    return true
  },
  getQuickControlIsSameName({ name, projectId, quickControlId }, call) {
    const { list } = shelfOf(buildingFor(call, projectId))
    // Without an id the comparison is with NaN, which equals nothing, so every shortcut with that
    // name counts.
    return list.some((one) => one.name === name && one.id !== Number(quickControlId))
  },
})
