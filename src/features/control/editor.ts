import { computed, ref, shallowReactive, shallowRef, toValue, watch, type MaybeRefOrGetter } from 'vue'
import type { ActionItem, ControlItem } from '@/api/calls/control'
import { t } from '@/locale'
import { session } from '@/store/session'
import { masterOf, rangeIn, takes, within, type Range } from './ranges'
import { holds } from './showRule'
import {
  isSet,
  UNSET,
  type Box,
  type CommandSpec,
  type Item,
  type Items,
  type Option,
  type Scene,
  type Section,
  type Values,
} from './spec'

/** What the cloud's tables of locks call a lock that a unit does not have. */
const NO_LOCK = '99999999'

const SCENES: Readonly<Record<Scene, { one?: boolean; complete?: boolean; zeros: boolean }>> = {
  /** `one` unit is shown as it is */
  single: { one: true, zeros: true },
  batch: { zeros: true },
  /** `complete` ones begin with the usual value of each command */
  quick: { complete: true, zeros: true },
  /** stored without `zeros`, but for that of the power */
  schedule: { complete: true, zeros: false },
}

export interface EditorOptions<U> {
  scene: Scene
  /** the unit of a single control, or the chosen ones */
  units: MaybeRefOrGetter<readonly U[]>
  /** boxes that the page draws itself; they stay in the output */
  owns?: readonly string[]
  /** commands whose value cannot be changed here */
  fixed?: MaybeRefOrGetter<readonly string[]>
  /** the temperature range that all chosen units take */
  range?: MaybeRefOrGetter<{ min: number; max: number } | undefined>
}

/** What a command shows, and which choice it comes from: its own, or one that brings it along. None: the units have it. */
interface Shown {
  value: string
  by?: string
}

/**
 * Composes commands: which there are, what they can be, how they depend on each other, and the list to be sent.
 * It never sends one. Of each value it knows what the units have and what somebody wishes; all else follows from these.
 */
export function useCommandEditor<U extends { nid?: string; controllable?: boolean }>(
  spec: CommandSpec<U>,
  { scene, units, owns = [], fixed = [], range }: EditorOptions<U>,
) {
  const { one = false, complete = false, zeros } = SCENES[scene]
  const boxes = Object.entries(spec.commands).map(([name, row]): Box => ({ name, ...row }))
  const sectionOf = (name: string) => spec.commands[name]?.section
  const unit = () => (one ? toValue(units)[0] : undefined)
  const ready = ref(false)
  const failed = ref(false)
  const loaded = shallowRef<Items>({})
  const common = computed(() => (scene === 'batch' && spec.common?.(toValue(units))) || {})
  const has = (name: string) => (one ? String(loaded.value[name]?.value ?? '') : (common.value[name] ?? UNSET))
  /** What was set here, the newest last: a figure may have been set for several modes, and each keeps its own. */
  const wishes = shallowReactive(new Map<string, readonly string[]>())
  /** what was told last: one unit until it has it, many units from the moment on when the cloud took it */
  const told = shallowReactive(new Map<string, string>())

  function prepare(raw: ActionItem): Item {
    const labels = raw.propertyEnums?.filter(({ val }) => zeros || val !== '0' || raw.name === spec.power) ?? []
    const first = labels[0]?.val
    const value = (raw.value === undefined || raw.value === '' ? first : String(raw.value)) ?? ''
    const usual = spec.commands[raw.name]?.usual
    const offered = !first || usual === UNSET || labels.some(({ val }) => val === usual)
    return {
      ...raw,
      value,
      origin: raw.value === undefined ? '' : String(raw.value),
      usual: (usual === undefined ? value : offered ? usual : first) ?? '',
      options: labels.map(({ val, desc }) => optionOf(raw.name, val, desc.i18n ?? desc.en ?? desc.cn ?? '')),
    }
  }
  function optionOf(name: string, value: string, word: string): Option {
    const row = spec.commands[name]
    if (!row || row.look === 'figure') return { value, label: word }
    const own = row.words?.[value]
    return { value, label: own ? t(own) : word.replace(row.spare ?? '', ''), ...row.sign?.(value, unit()) }
  }

  /** somebody has set something since it was loaded or filled */
  const touched = ref(false)

  let loads = 0
  /** with `keep`, what was set here stays; everything else is shown as the unit has it now */
  async function load(keep = false) {
    const mine = ++loads
    failed.value = false
    try {
      const items = await spec.load({ nid: unit()?.nid, scene, units: toValue(units) })
      if (mine !== loads) return // it was asked for once more meanwhile, and may have changed since
      loaded.value = Object.fromEntries(items.filter(({ name }) => name).map((item) => [item.name, prepare(item)]))
      if (!keep) {
        touched.value = false
        told.clear()
        giveUp()
      }
      ready.value = true
    } catch {
      if (mine === loads) failed.value = true
    }
  }

  function wish(name: string, ...values: readonly string[]) {
    wishes.delete(name) // the newest choice stands last
    if (values.length) wishes.set(name, values)
  }
  /** what was set here for a command is given up; a stored one begins anew */
  function begin(name: string) {
    const usual = name in spec.commands ? loaded.value[name]?.usual : undefined
    wish(name, ...(complete && isSet(usual) ? [usual] : []))
  }
  /** shows the unit as it is: what was set here and not sent is given up */
  function giveUp() {
    for (const name of new Set([...wishes.keys(), ...Object.keys(loaded.value)])) begin(name)
  }

  const may = (name: string) => {
    const { needs } = spec.commands[name]!
    return complete || !needs || toValue(units).every((each) => session.can(needs, each as object))
  }
  /** what the user's rights and the cloud's conditions leave for these units */
  const items = computed<Items>(() => {
    const subject = unit() ?? toValue(units).map((each) => (each as { vrfIndoorTypeName?: string }).vrfIndoorTypeName)
    return Object.fromEntries(
      Object.entries(loaded.value).filter(
        ([name, item]) =>
          name in spec.commands &&
          may(name) &&
          (item.isShow !== false || (item.showRuleScript && holds(item.showRuleScript, subject))),
      ),
    )
  })
  // other units may have other commands: what no longer applies is forgotten. A stored command may be there before them
  watch(items, (now, before) => {
    for (const name of Object.keys(before)) if (!(name in now)) begin(name)
  })

  /** What a choice brings along: a lock its opposite and its limit, a mode the speed of the fan. */
  const along = computed(() => {
    const found: Record<string, Shown> = {}
    for (const [by, list] of wishes) {
      const value = list.at(-1)!
      for (const [name, next] of Object.entries(spec.along?.(by, value, items.value) ?? {}))
        found[name] = { value: next, by }
      for (const { name, inside } of boxes)
        if (inside?.box === by && inside.while.includes(value))
          found[name] = { value: isSet(has(name)) ? has(name) : (loaded.value[name]?.usual ?? ''), by }
    }
    return found
  })
  const chosen = computed(() => {
    const all: Record<string, Shown> = {}
    for (const name of Object.keys(loaded.value)) {
      const value = wishes.get(name)?.at(-1)
      all[name] =
        value === undefined ? (name in items.value && along.value[name]) || { value: has(name) } : { value, by: name }
    }
    return all
  })
  const valuesOf = (all: Readonly<Record<string, Shown>>): Values =>
    Object.fromEntries(Object.entries(all).map(([name, { value }]) => [name, value]))
  /** before figures are brought into the range that the modes among them leave */
  const raw = computed(() => valuesOf(chosen.value))

  const isOff = computed(() => raw.value[spec.power] === '0' && spec.power in items.value)
  const barred = computed(() => new Set(spec.barred?.(raw.value, scene, unit())))

  const shown = computed(() => {
    const all = { ...chosen.value }
    for (const [name, item] of Object.entries(loaded.value)) {
      const master = masterOf(item)
      if (master && !barred.value.has(name)) all[name] = fitted(name, master)
    }
    return all
  })
  const values = computed(() => valuesOf(shown.value))

  /** A figure stays where another mode takes it, or becomes again what was set for that mode; else it begins at the lowest. */
  function fitted(name: string, master: string): Shown {
    const limits = rangeOf(name, raw.value)
    const value = wishes.get(name)?.findLast((each) => takes(limits, each))
    if (value !== undefined) return { value, by: name }
    const now = has(name)
    const stays = !chosen.value[master]?.by || takes(limits, now) || !(isSet(now) || wishes.has(name))
    return stays ? { value: now } : { value: String(limits.min), by: master }
  }

  const hidden = computed(() => new Set(spec.hidden?.(values.value, scene, allowed)))

  function held(name: string): boolean {
    if (toValue(fixed).includes(name)) return true
    if (one && unit()?.controllable === false) return true
    return name !== spec.power && isOff.value && sectionOf(name) === 'normal'
  }
  const disabled = (name: string) => held(name) || barred.value.has(name)
  /** cannot be left alone, because of another choice */
  const isBound = (name: string) => name in along.value && shown.value[name]?.by !== name
  /** what a choice brings along is sent with it, also where nobody may set it by hand */
  function possible(name: string): boolean {
    const by = shown.value[name]?.by ?? name
    return !held(name) && (by === name ? !barred.value.has(name) : possible(by))
  }

  /** what stands here is not sent as long as the other commands stay as they are */
  const rests = (name: string) => !toValue(fixed).includes(name) && !possible(name)

  /** stands inside another box, whose value leaves it without a meaning */
  function idle(name: string): boolean {
    const inside = boxes.find((box) => box.name === name)?.inside
    return !!inside && (!inside.while.includes(values.value[inside.box] ?? '') || idle(inside.box))
  }

  const offered = (name: string) => name in items.value && !hidden.value.has(name)

  const sections = computed(
    () =>
      Object.fromEntries(
        (['normal', 'lock', 'eco'] as const).map((section) => [
          section,
          boxes.filter((box) => box.section === section && offered(box.name) && !owns.includes(box.name)),
        ]),
      ) as Record<Section, Box[]>,
  )

  /** what there is to choose from; a single unit lists only what it has */
  const optionsOf = (name: string) =>
    items.value[name]?.options.filter(({ value }) => one || !spec.lacks?.(name, value, toValue(units))) ?? []

  /** the range of a figure: its own, that of the other commands' values, and what a lock leaves of it */
  function rangeOf(name: string, beside: Values = values.value): Range {
    const shared = scene === 'batch' && name === 'tempSetting' ? toValue(range) : undefined
    const master = masterOf(loaded.value[name])
    const modes = scene === 'batch' && master && !isSet(beside[master]) ? spec.modes?.(toValue(units)) : undefined
    const each = modes?.map((mode) => rangeIn(loaded.value, name, { ...beside, [master!]: mode }, shared)) ?? []
    return within(rangeIn(loaded.value, name, beside, shared), shared, lockLeaves(name, beside), ...each)
  }

  /** the values that the other commands leave to choose from; others are drawn pale */
  function allowed(name: string): ReadonlySet<string> | undefined {
    const rules = one ? items.value[name]?.relateCtrl : undefined
    if (!rules) return undefined
    return new Set(
      rules.flatMap(
        ({ fromCtrlName, value }) =>
          value.find(({ masterValue }) => masterValue === values.value[fromCtrlName])?.slaveValue ?? [],
      ),
    )
  }

  /** the value that a lock of the unit forces on a command */
  function forced(name: string): string | undefined {
    const text = one ? loaded.value[name]?.lockConfig : undefined
    if (!text) return undefined
    try {
      const locks = JSON.parse(text) as { name: string; lockSetMapping: Record<string, string> }[]
      return locks
        .map((lock) => lock.lockSetMapping[loaded.value[lock.name]?.origin || NO_LOCK])
        .findLast((value) => value !== undefined)
    } catch {
      return undefined
    }
  }

  const renewed = () => (complete ? [] : (spec.renews?.(toValue(units)) ?? []))

  function set(name: string, value: string) {
    if (disabled(name) || values.value[name] === value || (value === UNSET && isBound(name))) return
    touched.value = true
    // what it brings along takes the place of what was set there before
    for (const other of Object.keys(spec.along?.(name, value, items.value) ?? {})) wishes.delete(other)
    const limits = masterOf(items.value[name]) && rangeOf(name)
    const forOthers = limits ? (wishes.get(name) ?? []).filter((each) => !takes(limits, each)) : []
    // Back to what the units have: nothing is left to send. Only what many were told from here can be sent them once more
    const isKnown = one ? (told.get(name) ?? value) === value : !told.has(name)
    const isBack = value === has(name) && isKnown && !(name in along.value) && !renewed().includes(name)
    if (value === UNSET) wish(name)
    else wish(name, ...forOthers, ...(isBack ? [] : [value]))
    if (!spec.pairs) return
    for (const [other, item] of Object.entries(items.value))
      if (masterOf(item) === name && !isSet(values.value[other]) && !barred.value.has(other))
        wish(other, String(rangeOf(other).min))
  }

  /** takes a command into the list, or leaves it alone */
  const setOn = (name: string, on: boolean) => set(name, on ? usualOf(name) : UNSET)

  /** what a command begins with: its usual value, else its first option or the middle of its range */
  function usualOf(name: string): string {
    const { min, max } = rangeOf(name)
    const usual = spec.commands[name]?.usual ?? ''
    const options = optionsOf(name)
    // whoever takes up a lock wants to lock, not to unlock
    const first = options.find(({ value }) => value !== '0') ?? options[0]
    const isOffered = options.length
      ? options.some(({ value }) => value === usual)
      : usual && +usual >= min && +usual <= max
    return isOffered ? usual : (first?.value ?? String(Math.round((min + max) / 2)))
  }

  /** shows a stored list of commands; what it does not name is left alone */
  function fill(list: readonly ControlItem[]) {
    touched.value = false
    const given = Object.fromEntries(list.map(({ name, value }) => [name, String(value)]))
    for (const name of Object.keys(loaded.value))
      if (sectionOf(name) === 'normal') wish(name, ...(isSet(given[name]) ? [given[name]] : []))
  }

  /** The commands of a section as they are sent: set, shown, possible now. Units are told only what was set here. */
  function output(section: Section): ControlItem[] {
    const able = Object.keys(spec.commands)
      .filter((name) => sectionOf(name) === section && isSet(values.value[name]) && offered(name))
      .filter((name) => !rests(name) && !idle(name))
    const said = able.filter((name) => shown.value[name]!.by)
    const besides = said.length ? renewed() : []
    // many units get a mode with the figure that is shown for it, whatever each of them has
    const goesAlong = (name: string) => !one && said.includes(masterOf(loaded.value[name]) ?? '')
    return able
      .filter((name) => said.includes(name) || besides.includes(name) || goesAlong(name))
      .map((name) => ({ name, value: values.value[name]! }))
  }

  /** the sections in which something was set and not sent */
  const changed = computed(() => {
    const isNew = (name: string) => shown.value[name]?.by === name && (one || told.get(name) !== values.value[name])
    const found = new Set([...wishes.keys()].filter(isNew).map(sectionOf))
    return { normal: found.has('normal'), lock: found.has('lock'), eco: found.has('eco') }
  })

  /** Something would be lost with the page; what is `underWay` has been sent, and goes on without it. */
  const unsent = (underWay = false) =>
    Object.values(changed.value).some(Boolean) &&
    (!underWay ||
      [...wishes.keys()].some((name) => shown.value[name]?.by === name && told.get(name) !== values.value[name]))

  /** Call it when commands are sent, and what it gives once that is done: what was set in between remains to be sent. */
  function sending(controls: readonly ControlItem[]) {
    const sent = controls.map(({ name, value }) => [name, String(value)] as const)
    const sections = new Set(controls.map(({ name }) => sectionOf(name)))
    // a unit that is switched off is told nothing else, and is not shown afterwards as if it had been
    const before = [...wishes].filter(([name]) => sections.has(sectionOf(name)))
    if (one) {
      for (const [name, value] of sent) told.set(name, value)
      // a figure that was set for another mode than the one that is sent is given up
      for (const [name] of before)
        if (masterOf(loaded.value[name]) && shown.value[name]?.by !== name) wishes.delete(name)
    }
    return () => {
      if (!one) {
        for (const [name, values] of before) told.set(name, values.at(-1)!)
        for (const [name, value] of sent) told.set(name, value)
        return
      }
      const now = { ...loaded.value }
      for (const [name, value] of sent) {
        told.delete(name)
        if (now[name]) now[name] = { ...now[name], value }
        if (wishes.get(name)?.at(-1) === value) wishes.delete(name)
      }
      loaded.value = now
      for (const [name, values] of before) if (wishes.get(name) === values) wishes.delete(name)
    }
  }

  /** what a lock of the unit leaves of the range, to be told under the figure */
  function lockLeaves(name: string, beside: Values = values.value) {
    const left = one ? spec.lockedRange?.(name, beside, loaded.value) : undefined
    return left?.min === undefined && left?.max === undefined ? undefined : left
  }

  /** a measured value to stand beside a figure */
  function reading(name: string) {
    const subject = unit()
    return subject && spec.reading?.(name, subject)
  }

  return {
    power: spec.power,
    ready,
    failed,
    single: one,
    get values() {
      return values.value
    },
    /** what the units have, whatever is set here; "unset" where they differ */
    has,
    /** all that the cloud told of, also what is not offered here: locks hold for everybody */
    loaded: loaded as Readonly<typeof loaded>,
    items,
    optionsOf,
    capable: (name: string) => (one ? undefined : spec.capable?.(name, toValue(units))),
    note: (name: string) => spec.note?.(name, toValue(units), values.value),
    sections,
    changed,
    unsent,
    touched,
    isBound,
    isOff,
    load,
    set,
    setOn,
    usualOf,
    giveUp,
    fill,
    output,
    sending,
    disabled,
    rests,
    rangeOf: (name: string) => rangeOf(name),
    lockLeaves: (name: string) => lockLeaves(name),
    reading,
    allowed,
    forced,
  }
}

export type CommandEditor = ReturnType<typeof useCommandEditor>
