import { computed, reactive, ref, shallowRef, toValue, watch, type MaybeRefOrGetter } from 'vue'
import type { ActionItem, ControlItem, Limit } from '@/api/calls/control'
import type { TextKey } from '@/locale'
import { holds } from './showRule'

/** One unit is commanded with its present values; many units, shortcuts and schedules begin with set ones. */
export type Scene = 'single' | 'batch' | 'quick' | 'schedule'
export type Section = 'normal' | 'lock' | 'eco'
export type Values = Readonly<Record<string, string>>

/** What the cloud's tables of locks call a lock that a unit does not have. */
const NO_LOCK = '99999999'

/** Left alone, and never sent. */
export const UNSET = 'unset'

export interface Option {
  value: string
  label: string
  glyph?: string
  /** one step of a scale, drawn as a bar that grows with them */
  step?: boolean
}

export interface Box {
  name: string
  title: TextKey
  tip?: TextKey
  /** tiles to choose from, a figure to set, or a lock that is open or closed and may hold tiles */
  look: 'options' | 'figure' | 'lock' | 'power'
  unit?: string
  /** tiles in a row; by default as many as there are, up to five */
  columns?: number
  /** a figure that is a lowest one: what lies above it is marked */
  reverse?: boolean
  /** stands inside another box, and counts only while that one has one of these values */
  inside?: { box: string; while: readonly string[] }
  /** many units: has no switch of its own, because the box around it has one */
  plain?: boolean
}

/** Those of many units that have what a command needs. */
export interface Capable {
  /** "{xx} units can …" */
  count: TextKey
  title: TextKey
  units: readonly { nid?: string; name?: string }[]
}

/** What a kind of equipment can be told to do, and what its commands have to do with each other. */
export interface CommandSpec<U> {
  load(where: { nid?: string; scene: Scene; units: readonly U[] }): Promise<ActionItem[]>
  sectionOf(name: string): Section
  boxes: Readonly<Record<Section, readonly Box[]>>
  /** what shortcuts and schedules begin with, and many units once a command is taken into the list; without them, what was loaded */
  defaults?: Readonly<Record<string, string>>
  /** "off" of the power: everything else waits */
  power: string
  option(name: string, value: string, label: string, unit: U | undefined): Option
  /** false drops a command that the user may not give */
  may?(name: string, scene: Scene): boolean
  /**
   * What a figure does when the value that it hangs on changes: stay, as far as its new range leaves it, or begin with the
   * lowest. Those of one unit begin anew, those of many stay, if nothing is said.
   */
  figures?: 'stay' | 'begin'
  /** commands that make no sense beside the present values, or that a single unit cannot be given now */
  barred?(values: Values, scene: Scene, unit?: U): readonly string[]
  /** what a choice sets besides: a lock takes its opposite off, a mode chooses the speed of the fan */
  along?(name: string, value: string, items: Items): Readonly<Record<string, string>>
  /** commands that are not offered at all; `allowed` tells which values the others leave to one */
  hidden?(values: Values, scene: Scene, allowed: (name: string) => ReadonlySet<string> | undefined): readonly string[]
  /** a second reading beside a figure, such as the temperature of the room */
  reading?(name: string, unit: U): string | undefined
  /** none of these units takes the value */
  lacks?(name: string, value: string, units: readonly U[]): boolean
  /** what is to be known of a command for these units */
  note?(name: string, units: readonly U[], values: Values): string | undefined
  /** for commands that only some of many units can carry out */
  capable?(name: string, units: readonly U[]): Capable | undefined
  /** the range that a lock of the unit leaves */
  lockedRange?(name: string, values: Values, items: Items): { min?: number; max?: number } | undefined
}

export interface Item extends ActionItem {
  options: readonly Option[]
  /** the value that the unit had when it was loaded */
  origin: string
}
export type Items = Readonly<Record<string, Item>>

export interface Range {
  min: number
  max: number
  step: number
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

const number = (value: unknown, fallback: number) =>
  value === undefined || value === '' ? fallback : Number(value) || fallback

/** While a mode is left alone, what any of the offered ones takes. */
function widest(rules: readonly { masterValue: string; limit?: Limit }[], master?: Item): Limit | undefined {
  const limits = rules.flatMap(({ masterValue, limit }) =>
    limit && master?.options.some(({ value }) => value === masterValue) ? limit : [],
  )
  const all = (end: 'min' | 'max') => limits.map((limit) => Number(limit[end]))
  return limits[0] && { ...limits[0], min: Math.min(...all('min')), max: Math.max(...all('max')) }
}

/**
 * Composes commands: which there are, what they can be, how they depend on each other, and the list to be sent.
 * It never sends one.
 */
export function useCommandEditor<U extends { nid?: string; controllable?: boolean }>(
  spec: CommandSpec<U>,
  { scene, units, owns = [], fixed = [], range }: EditorOptions<U>,
) {
  const single = scene === 'single'
  const boxes = Object.values(spec.boxes).flat()
  const unit = () => (single ? toValue(units)[0] : undefined)
  const ready = ref(false)
  const failed = ref(false)
  const loaded = shallowRef<Items>({})
  const values = reactive<Record<string, string>>({})
  /** what was set here, with the choice that it came along with; what was set by hand came with itself */
  const chosen = reactive(new Map<string, string>())
  /** what is shown while nothing else is set */
  let initial: Record<string, string> = {}
  /** what one unit was told, until it has done so: what it had before is no longer what it has */
  const awaited = new Set<string>()
  /** the part of it that has not been sent yet */
  const unsent = reactive(new Set<string>())
  const changed = computed(() => {
    const sections = new Set([...unsent].map(spec.sectionOf))
    return { normal: sections.has('normal'), lock: sections.has('lock'), eco: sections.has('eco') }
  })

  /** what units are told together is left alone until somebody sets it */
  const waits = (name: string) => scene === 'batch' && !boxes.some((box) => box.name === name && box.inside)

  function prepare(raw: ActionItem): Item {
    const labels = raw.propertyEnums ?? []
    const first = labels[0]?.val
    const given = raw.value === undefined || raw.value === '' ? first : String(raw.value)
    const usual = spec.defaults?.[raw.name]
    const offered = !first || usual === undefined || usual === UNSET || labels.some(({ val }) => val === usual)
    return {
      ...raw,
      origin: raw.value === undefined ? '' : String(raw.value),
      value: (single || !spec.defaults ? given : waits(raw.name) ? UNSET : offered ? usual : first) ?? '',
      options: labels.map(({ val, desc }) => spec.option(raw.name, val, desc.i18n ?? desc.en ?? desc.cn ?? '', unit())),
    }
  }

  let loads = 0
  /** with `keep`, what was set here stays; everything else is shown as the unit has it now */
  async function load(keep = false) {
    const mine = ++loads
    failed.value = false
    try {
      const items = await spec.load({ nid: unit()?.nid, scene, units: toValue(units) })
      if (mine !== loads) return // it was asked for once more meanwhile, and may have changed since
      loaded.value = Object.fromEntries(items.filter(({ name }) => name).map((item) => [item.name, prepare(item)]))
      initial = Object.fromEntries(Object.entries(loaded.value).map(([name, { value }]) => [name, String(value)]))
      for (const name of [...chosen.keys()]) if (!keep || !(name in initial)) forget(name)
      for (const name of Object.keys(values)) if (!(name in initial)) delete values[name]
      for (const name of Object.keys(initial)) if (!chosen.has(name)) values[name] = initial[name]!
      for (const name of [...chosen.keys()]) if (isOutside(name)) takeBack(name)
      ready.value = true
    } catch {
      if (mine === loads) failed.value = true
    }
  }

  function forget(name: string) {
    chosen.delete(name)
    unsent.delete(name)
  }
  function takeBack(name: string) {
    forget(name)
    values[name] = initial[name] ?? ''
  }
  /** shows the unit as it is: what was set here and not sent is given up */
  function giveUp() {
    for (const name of [...chosen.keys()]) takeBack(name)
  }
  function choose(name: string, value: string, by = name) {
    values[name] = value
    chosen.set(name, by)
    unsent.add(name)
  }
  /** a figure that was set for a mode in which the unit no longer is */
  function isOutside(name: string) {
    if (!isSet(name) || loaded.value[name]?.options.length) return false
    const { min, max } = rangeOf(name)
    return Number(values[name]) < min || Number(values[name]) > max
  }

  /** what the user's rights and the cloud's conditions leave for these units */
  const items = computed<Items>(() => {
    const subject = unit() ?? toValue(units).map((one) => (one as { vrfIndoorTypeName?: string }).vrfIndoorTypeName)
    return Object.fromEntries(
      Object.entries(loaded.value).filter(
        ([name, item]) =>
          (spec.may?.(name, scene) ?? true) &&
          (item.isShow !== false || (item.showRuleScript && holds(item.showRuleScript, subject))),
      ),
    )
  })
  // other units may have other commands: what no longer applies is forgotten. A stored command may be there before them
  watch(items, (now, before) => {
    for (const [name, { value }] of Object.entries(loaded.value))
      if (name in before && !(name in now)) {
        forget(name)
        values[name] = String(value)
      }
  })

  const isOff = computed(() => values[spec.power] === '0' && spec.power in items.value)
  const barred = computed(() => new Set(spec.barred?.(values, scene, unit())))
  const hidden = computed(() => new Set(spec.hidden?.(values, scene, allowed)))

  const isSet = (name: string) => values[name] !== undefined && values[name] !== UNSET && values[name] !== ''

  function held(name: string): boolean {
    if (toValue(fixed).includes(name)) return true
    if (single && unit()?.controllable === false) return true
    return name !== spec.power && isOff.value && spec.sectionOf(name) === 'normal'
  }
  const disabled = (name: string) => held(name) || barred.value.has(name)
  const alongWith = (name: string) => spec.along?.(name, values[name]!, items.value) ?? {}
  /** came along with another choice, and goes with it */
  const follows = (name: string) => chosen.has(name) && chosen.get(name) !== name
  /** cannot be left alone, because of that other choice */
  const isBound = (name: string) => follows(name) && name in alongWith(chosen.get(name)!)
  /** what a choice sets besides is sent with it, also where nobody may set it by hand */
  const possible = (name: string): boolean =>
    !held(name) && (follows(name) ? possible(chosen.get(name)!) : !barred.value.has(name))

  /** inside a box that is not set so that it matters */
  function idle(name: string): boolean {
    const inside = boxes.find((box) => box.name === name)?.inside
    return !!inside && (!isSet(inside.box) || !inside.while.includes(values[inside.box]!) || idle(inside.box))
  }

  const shown = (name: string) => name in items.value && !hidden.value.has(name)

  const sections = computed(
    () =>
      Object.fromEntries(
        (['normal', 'lock', 'eco'] as const).map((section) => [
          section,
          spec.boxes[section].filter(({ name }) => shown(name) && !owns.includes(name)),
        ]),
      ) as Record<Section, Box[]>,
  )

  /** what there is to choose from; a single unit lists only what it has */
  const optionsOf = (name: string) =>
    items.value[name]?.options.filter(({ value }) => single || !spec.lacks?.(name, value, toValue(units))) ?? []

  /** the range of a figure now: its own, that of the other commands' values, and what a lock leaves of it */
  function rangeOf(name: string): Range {
    const item = items.value[name]
    const related = item?.relateCtrl
      ?.map(({ fromCtrlName, value }) => value.find((one) => one.limit && one.masterValue === values[fromCtrlName]))
      .findLast(Boolean)?.limit
    const limit =
      related ??
      item?.limit ??
      item?.relateCtrl?.map((rule) => widest(rule.value, items.value[rule.fromCtrlName])).find(Boolean)
    const fallback = name.startsWith('lock') ? 10 : 16
    const own = {
      // a figure whose values are listed goes from the first to the last of them
      min: number(limit?.min ?? item?.options[0]?.value, fallback),
      max: number(limit?.max ?? item?.options.at(-1)?.value, 30),
    }
    const common = scene === 'batch' && name === 'tempSetting' ? toValue(range) : undefined
    const ends = [related || !common ? own : common, common, lockLeaves(name)]
    return {
      step: number(limit?.step, 1),
      min: Math.max(...ends.map((end) => end?.min ?? -Infinity)),
      max: Math.min(...ends.map((end) => end?.max ?? Infinity)),
    }
  }

  /** the values that the other commands leave to choose from; others are drawn pale */
  function allowed(name: string): ReadonlySet<string> | undefined {
    const rules = single ? items.value[name]?.relateCtrl : undefined
    if (!rules) return undefined
    return new Set(
      rules.flatMap(
        ({ fromCtrlName, value }) => value.find((one) => one.masterValue === values[fromCtrlName])?.slaveValue ?? [],
      ),
    )
  }

  /** the value that a lock of the unit forces on a command */
  function forced(name: string): string | undefined {
    const text = single ? loaded.value[name]?.lockConfig : undefined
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

  function set(name: string, value: string) {
    if (disabled(name) || values[name] === value || (value === UNSET && isBound(name))) return
    for (const [other, by] of [...chosen]) if (by === name && other !== name) takeBack(other)
    // back to what the unit has, or to saying nothing: there is nothing to be sent
    const isBack = (one: string, next: string) => next === initial[one] && (single ? !awaited.has(one) : next === UNSET)
    const back = isBack(name, value)
    if (back) takeBack(name)
    else choose(name, value)
    for (const [other, next] of Object.entries(alongWith(name)))
      if (back && isBack(other, next)) takeBack(other)
      else if (other in items.value) choose(other, next, name)
    if (back) return
    // a lock goes with its limit, which it may never have had
    for (const { name: inner, inside } of boxes)
      if (inside?.box === name && inside.while.includes(value) && inner in items.value && !chosen.has(inner))
        choose(inner, values[inner] || (spec.defaults?.[inner] ?? ''), name)
    // a figure that hangs on this value begins its new range, or is kept within it
    const begins = (spec.figures ?? (single ? 'begin' : 'stay')) === 'begin'
    for (const [other, item] of Object.entries(items.value))
      if (
        item.relateCtrl?.some((rule) => rule.fromCtrlName === name && rule.value.some((one) => one.limit)) &&
        (begins || isSet(other)) &&
        !barred.value.has(other)
      ) {
        const { min, max } = rangeOf(other)
        const near = Math.min(max, Math.max(min, Number(values[other])))
        if (begins) choose(other, String(min), name)
        else if (String(near) !== values[other]) choose(other, String(near), chosen.get(other) ?? name)
      }
  }

  /** takes a command into the list, or leaves it alone */
  const setOn = (name: string, on: boolean) => set(name, on ? usualOf(name) : UNSET)

  /** what a command begins with: its usual value, else its first option or the middle of its range */
  function usualOf(name: string): string {
    const { min, max } = rangeOf(name)
    const usual = spec.defaults?.[name] ?? ''
    const options = optionsOf(name)
    // whoever takes up a lock wants to lock, not to unlock
    const first = options.find(({ value }) => value !== '0') ?? options[0]
    const takes = options.length
      ? options.some(({ value }) => value === usual)
      : usual && +usual >= min && +usual <= max
    return takes ? usual : (first?.value ?? String(Math.round((min + max) / 2)))
  }

  /** shows a stored list of commands; what it does not name is left alone */
  function fill(list: readonly ControlItem[]) {
    const given = Object.fromEntries(list.map(({ name, value }) => [name, String(value)]))
    for (const name of Object.keys(loaded.value))
      if (spec.sectionOf(name) === 'normal') {
        forget(name)
        values[name] = initial[name] = given[name] || UNSET
      }
  }

  /** The commands of a section as they are sent: set, shown, possible now. Units are told only what was set here. */
  function output(section: Section): ControlItem[] {
    const stored = scene === 'quick' || scene === 'schedule'
    return Object.keys(items.value)
      .filter((name) => spec.sectionOf(name) === section && isSet(name) && shown(name))
      .filter((name) => toValue(fixed).includes(name) || (possible(name) && !idle(name)))
      .filter((name) => stored || chosen.has(name))
      .map((name) => ({ name, value: values[name]! }))
  }

  /** Call it when commands are sent, and what it gives once that is done: what was set in between remains to be sent. */
  function sending(controls: readonly ControlItem[]) {
    const told = controls.map(({ name, value }) => [name, String(value)] as const)
    const sections = new Set(controls.map(({ name }) => spec.sectionOf(name)))
    const idle = [...unsent]
      .filter((name) => sections.has(spec.sectionOf(name)) && !told.some(([one]) => one === name))
      .map((name) => [name, values[name]!] as const)
    if (single) for (const [name] of told) awaited.add(name)
    return () => {
      for (const [name, value] of told) {
        if (single) {
          awaited.delete(name)
          initial[name] = value
        }
        if (values[name] !== value) continue
        unsent.delete(name)
        if (single) chosen.delete(name) // from now on the unit says what it is
      }
      // a unit that was switched off was told nothing else, and is not shown as if it had been
      for (const [name, value] of idle)
        if (values[name] !== value) continue
        else if (single) takeBack(name)
        else unsent.delete(name)
    }
  }

  /** what a lock of the unit leaves of the range, to be told under the figure */
  function lockLeaves(name: string) {
    const left = single ? spec.lockedRange?.(name, values, loaded.value) : undefined
    return left?.min === undefined && left?.max === undefined ? undefined : left
  }

  /** a measured value to stand beside a figure */
  function reading(name: string) {
    const one = unit()
    return one && spec.reading?.(name, one)
  }

  return {
    power: spec.power,
    ready,
    failed,
    single,
    values: values as Values,
    /** all that the cloud told of, also what is not offered here: locks hold for everybody */
    loaded: loaded as Readonly<typeof loaded>,
    items,
    optionsOf,
    capable: (name: string) => (single ? undefined : spec.capable?.(name, toValue(units))),
    note: (name: string) => spec.note?.(name, toValue(units), values),
    sections,
    /** the sections in which something was set and not sent */
    changed,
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
    rangeOf,
    lockLeaves,
    reading,
    allowed,
    forced,
  }
}

export type CommandEditor = ReturnType<typeof useCommandEditor>
