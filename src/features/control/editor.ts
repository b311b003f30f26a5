import { computed, ref, shallowReactive, shallowRef, toValue, watch, type MaybeRefOrGetter } from 'vue'
import type { ActionItem, ControlItem } from '@/api/calls/control'
import { t } from '@/locale'
import { session } from '@/store/session'
import { masterOf, rangeIn, takes, within, type Range } from './ranges'
import { holds } from './showRule'
import {
  isSet,
  LISTED,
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

/** The key in the cloud's `lockSetMapping` for units without that lock. */
const NO_LOCK = '99999999'

const SCENES: Readonly<Record<Scene, { one?: boolean; complete?: boolean; zeros: boolean }>> = {
  /** `one`: commands a single unit, and begins with its present values */
  single: { one: true, zeros: true },
  batch: { zeros: true },
  /** `complete`: begins with the usual value of every command */
  quick: { complete: true, zeros: true },
  /** without `zeros`: only the power can be "0". Any other command that would begin with "0" is left out at first. */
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

/**
 * The value that a command shows. `by` is the command that somebody has set to get it: this one, or one that changes
 * this one as well. Without `by` it is the present value of the units.
 */
interface Shown {
  value: string
  by?: string
}

/**
 * Composes commands: which there are, which values they can have and how they depend on each other. It does not send
 * them. Everything follows from two things: the present values of the units (`has`) and what the user has set
 * (`wishes`).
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
  /** The values that the user has set, the newest last. A temperature keeps one for each mode that it was set for. */
  const wishes = shallowReactive(new Map<string, readonly string[]>())
  /** the values sent last: of one unit until it has obeyed, of many units ever since the cloud has accepted them */
  const sentLast = shallowReactive(new Map<string, string>())
  /** the commands that many units may have been told from here, though the cloud has not answered yet */
  const toldMany = new Set<string>()
  /** what one unit was sent last, until it is known to have done it */
  let awaited: { sent: readonly (readonly [name: string, value: string])[]; done(): void } | undefined

  /** whether none of many units can have this value; for a single one the cloud lists only those that it has */
  const lacking = (name: string, value: string) => !one && !!spec.lacks?.(name, value, toValue(units))

  function prepare(raw: ActionItem): Item {
    const isKept = (value: string) => zeros || value !== '0' || raw.name === spec.power
    const all = raw.propertyEnums ?? []
    const able = all.filter(({ val }) => !lacking(raw.name, val))
    const first = able[0]?.val
    const value = (raw.value === undefined || raw.value === '' ? first : String(raw.value)) ?? ''
    const usual = spec.commands[raw.name]?.usual
    const begin = usual === LISTED ? value : usual
    const offered = !first || begin === UNSET || able.some(({ val }) => val === begin)
    const begins = (offered ? begin : first) ?? ''
    return {
      ...raw,
      value,
      origin: raw.value === undefined ? '' : String(raw.value),
      usual: isKept(begins) ? begins : UNSET,
      options: all
        .filter(({ val }) => isKept(val))
        .map(({ val, desc }) => optionOf(raw.name, val, desc.i18n ?? desc.en ?? desc.cn ?? '')),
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
      if (mine !== loads) return // an answer that was asked for later is newer
      loaded.value = Object.fromEntries(items.filter(({ name }) => name).map((item) => [item.name, prepare(item)]))
      // it has obeyed, though no answer said so
      if (keep && awaited?.sent.every(([name, value]) => has(name) === value && !renewed().includes(name)))
        awaited.done()
      if (!keep) {
        touched.value = false
        sentLast.clear()
        toldMany.clear()
        giveUp()
      }
      ready.value = true
    } catch {
      if (mine === loads) failed.value = true
    }
  }

  function wish(name: string, ...values: readonly string[]) {
    wishes.delete(name) // moves it to the end, where the newest choice stands
    if (values.length) wishes.set(name, values)
  }
  /** forgets what was set for a command; a shortcut has its usual value again */
  function begin(name: string) {
    const usual = name in spec.commands ? loaded.value[name]?.usual : undefined
    wish(name, ...(complete && isSet(usual) ? [usual] : []))
  }
  /** forgets everything that was set and not sent */
  function giveUp() {
    for (const name of new Set([...wishes.keys(), ...Object.keys(loaded.value)])) begin(name)
  }

  const may = (name: string) => {
    const { needs } = spec.commands[name]!
    return complete || !needs || toValue(units).every((each) => session.can(needs, each as object))
  }
  /** the commands that the user may give, and that the cloud's conditions allow for these units */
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
  // Forgets what was set for commands that other units do not have. One that was never in `items` stays: a stored
  // command is filled in before its units are known.
  watch(items, (now, before) => {
    for (const name of Object.keys(before)) if (!(name in now)) begin(name)
  })

  /**
   * Values that change together with one that was set: the opposite of a lock, the limit of a lock, the fan speed of a
   * mode.
   */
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
  /** the values before `fitted` makes temperatures suit the mode */
  const raw = computed(() => valuesOf(chosen.value))

  const isOff = computed(() => raw.value[spec.power] === '0' && spec.power in items.value)
  const barred = computed(() => new Set(spec.barred?.(raw.value, scene, toValue(units))))

  const shown = computed(() => {
    const all = { ...chosen.value }
    for (const [name, item] of Object.entries(loaded.value)) {
      const master = masterOf(item)
      if (master && !barred.value.has(name)) all[name] = fitted(name, master)
    }
    return all
  })
  const values = computed(() => valuesOf(shown.value))

  /**
   * The value of a figure whose range depends on the mode in `master`: the last one set that this mode allows, else the
   * present one if it is allowed, else the lowest.
   */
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
  /** cannot be left out, since it belongs to another command that was set */
  const isBound = (name: string) => name in along.value && shown.value[name]?.by !== name
  /**
   * Whether a command can be sent now. One that was changed by another can whenever that one can, even if nobody may
   * set it by hand.
   */
  function possible(name: string): boolean {
    const by = shown.value[name]?.by ?? name
    return !held(name) && (by === name ? !barred.value.has(name) : possible(by))
  }

  /** its value will not be sent because of the other commands, such as "off" */
  const rests = (name: string) => !toValue(fixed).includes(name) && !possible(name)

  /** stands inside another box whose present value makes it meaningless */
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

  /** the values to choose from */
  const optionsOf = (name: string) => items.value[name]?.options.filter(({ value }) => !lacking(name, value)) ?? []

  /** the range of a figure, as far as the other values (`beside`), the units' common range and their locks allow */
  function rangeOf(name: string, beside: Values = values.value): Range {
    const shared = scene === 'batch' && name === 'tempSetting' ? toValue(range) : undefined
    const master = masterOf(loaded.value[name])
    const modes = scene === 'batch' && master && !isSet(beside[master]) ? spec.modes?.(toValue(units)) : undefined
    const each = modes?.map((mode) => rangeIn(loaded.value, name, { ...beside, [master!]: mode }, shared)) ?? []
    return within(rangeIn(loaded.value, name, beside, shared), shared, lockLeaves(name, beside), ...each)
  }

  /** the values that suit the other commands; `OptionGrid` draws the rest pale */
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
    // values that this one changes replace those that were set for them before
    for (const other of Object.keys(spec.along?.(name, value, items.value) ?? {})) wishes.delete(other)
    const limits = masterOf(items.value[name]) && rangeOf(name)
    const forOthers = limits ? (wishes.get(name) ?? []).filter((each) => !takes(limits, each)) : []
    // Setting the present value again leaves nothing to send, unless it was sent to many units from here: that can be
    // repeated.
    const isKnown = one ? (sentLast.get(name) ?? value) === value : !toldMany.has(name)
    const isBack = value === has(name) && isKnown && !(name in along.value) && !renewed().includes(name)
    if (value === UNSET) wish(name)
    else wish(name, ...forOthers, ...(isBack ? [] : [value]))
    if (!spec.pairs) return
    for (const [other, item] of Object.entries(items.value))
      if (masterOf(item) === name && !isSet(values.value[other]) && !barred.value.has(other))
        wish(other, String(rangeOf(other).min))
  }

  /** adds a command to the list that is sent, or leaves it out */
  const setOn = (name: string, on: boolean) => set(name, on ? usualOf(name) : UNSET)

  /** what a command begins with: its usual value, else its first option or the middle of its range */
  function usualOf(name: string): string {
    const { min, max } = rangeOf(name)
    const usual = spec.commands[name]?.usual ?? ''
    const options = optionsOf(name)
    // a lock that is added to the command begins as locked, not as unlocked
    const first = spec.commands[name]?.scale
      ? options[(options.length - 1) >> 1]
      : (options.find(({ value }) => value !== '0') ?? options[0])
    const isOffered = options.length
      ? options.some(({ value }) => value === usual)
      : usual && +usual >= min && +usual <= max
    return isOffered ? usual : (first?.value ?? String(Math.round((min + max) / 2)))
  }

  /** shows a stored list of commands; those that it does not name are left out */
  function fill(list: readonly ControlItem[]) {
    touched.value = false
    const given = Object.fromEntries(list.map(({ name, value }) => [name, String(value)]))
    for (const name of Object.keys(loaded.value))
      if (sectionOf(name) === 'normal') wish(name, ...(isSet(given[name]) ? [given[name]] : []))
  }

  /**
   * The commands of a section to be sent: those that were set here and can be carried out, and those that must go with
   * them.
   */
  function output(section: Section): ControlItem[] {
    const able = Object.keys(spec.commands)
      .filter((name) => sectionOf(name) === section && isSet(values.value[name]) && offered(name))
      .filter((name) => !rests(name) && !idle(name))
    const said = able.filter((name) => shown.value[name]!.by)
    const besides = said.length ? renewed() : []
    // many units always get a new mode together with the temperature that is shown for it, since each may have another
    // one
    const goesAlong = (name: string) => !one && said.includes(masterOf(loaded.value[name]) ?? '')
    return able
      .filter((name) => said.includes(name) || besides.includes(name) || goesAlong(name))
      .map((name) => ({ name, value: values.value[name]! }))
  }

  /** the sections in which something was set and not sent */
  const changed = computed(() => {
    const isNew = (name: string) => shown.value[name]?.by === name && (one || sentLast.get(name) !== values.value[name])
    const found = new Set([...wishes.keys()].filter(isNew).map(sectionOf))
    return { normal: found.has('normal'), lock: found.has('lock'), eco: found.has('eco') }
  })

  /**
   * Whether leaving the page loses something that was set. With `underWay`, values that are being sent right now do not
   * count.
   */
  const unsent = (underWay = false) =>
    Object.values(changed.value).some(Boolean) &&
    (!underWay ||
      [...wishes.keys()].some((name) => shown.value[name]?.by === name && sentLast.get(name) !== values.value[name]))

  /**
   * Call it when commands are sent, and call what it returns once they are done. What is set in between remains to be
   * sent.
   */
  function sending(controls: readonly ControlItem[]) {
    const sent = controls.map(({ name, value }) => [name, String(value)] as const)
    const sections = new Set(controls.map(({ name }) => sectionOf(name)))
    // includes values that were not sent because of "off": they must be forgotten too, since the unit does not have
    // them
    const before = [...wishes].filter(([name]) => sections.has(sectionOf(name)))
    if (!one) for (const [name] of [...before, ...sent]) toldMany.add(name)
    if (one) {
      for (const [name, value] of sent) sentLast.set(name, value)
      // a figure that was set for another mode than the one that is sent is given up
      for (const [name] of before)
        if (masterOf(loaded.value[name]) && shown.value[name]?.by !== name) wishes.delete(name)
    }
    function done() {
      if (!one) {
        for (const [name, values] of before) sentLast.set(name, values.at(-1)!)
        for (const [name, value] of sent) sentLast.set(name, value)
        return
      }
      awaited = undefined
      const now = { ...loaded.value }
      for (const [name, value] of sent) {
        sentLast.delete(name)
        if (now[name]) now[name] = { ...now[name], value }
        if (wishes.get(name)?.at(-1) === value) wishes.delete(name)
      }
      loaded.value = now
      for (const [name, values] of before) if (wishes.get(name) === values) wishes.delete(name)
    }
    if (one) awaited = { sent, done }
    return done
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
    /** all commands that the cloud lists, also those that the user may not give: their locks count all the same */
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
