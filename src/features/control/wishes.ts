import { computed, shallowReactive, toValue, watch, type MaybeRefOrGetter } from 'vue'
import type { Offer } from './offer'
import { masterOf, takes } from './ranges'
import { isSet, UNSET, type CommandSpec, type Scene, type Values } from './spec'

/**
 * The value that a command shows. `by` is the command that somebody has set to get it: this one, or one that changes
 * this one as well. Without `by` it is the present value of the units.
 */
interface Shown {
  value: string
  by?: string
}

/** What is wished: the values that somebody has set, what they change besides, and which of them can be carried out. */
export function useWishes<U extends { nid?: string; controllable?: boolean }>(
  spec: CommandSpec<U>,
  offer: Offer<U>,
  scene: Scene,
  fixed: MaybeRefOrGetter<readonly string[]>,
) {
  const { one, complete, loaded, items, has, units } = offer
  const boxes = Object.entries(spec.commands).map(([name, row]) => ({ name, ...row }))
  /** The values that the user has set, the newest last. A temperature keeps one for each mode that it was set for. */
  const wishes = shallowReactive(new Map<string, readonly string[]>())
  /** the mode under which such a temperature was set: under another one that others choose it does not count */
  const under = shallowReactive(new Map<string, string | undefined>())

  /** what the unit was told while it was off, and has not done: that can be told again */
  const repeated = shallowReactive(new Set<string>())

  function wish(name: string, ...values: readonly string[]) {
    under.delete(name)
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
      for (const { name, inside } of boxes)
        if (inside?.box === by && inside.while.includes(value))
          found[name] = { value: isSet(has(name)) ? has(name) : (loaded.value[name]?.usual ?? ''), by }
      for (const [name, next] of Object.entries(spec.along?.(by, value, items.value) ?? {}))
        found[name] = { value: next, by }
    }
    return found
  })
  /** somebody else has chosen another mode since this figure was set */
  function isOvertaken(name: string): boolean {
    const mode = spec.commands[name]?.mode
    if (!mode || !under.has(name) || wishes.has(mode) || mode in along.value) return false
    return under.get(name) !== has(mode)
  }
  const chosen = computed(() => {
    const all: Record<string, Shown> = {}
    for (const name of Object.keys(loaded.value)) {
      const value = isOvertaken(name) ? undefined : wishes.get(name)?.at(-1)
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
  const barred = computed(() => new Set(spec.barred?.(raw.value, scene, units())))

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
    const limits = offer.rangeOf(name, raw.value)
    const value = isOvertaken(name) ? undefined : wishes.get(name)?.findLast((each) => takes(limits, each))
    if (value !== undefined) return { value, by: name }
    const now = has(name)
    const stays = !chosen.value[master]?.by || takes(limits, now) || !(isSet(now) || wishes.has(name))
    return stays ? { value: now } : { value: String(limits.min), by: master }
  }

  function held(name: string): boolean {
    if (toValue(fixed).includes(name)) return true
    if (one && offer.unit()?.controllable === false) return true
    if (repeated.has(name) && !wishes.has(spec.power)) return false
    return name !== spec.power && isOff.value && spec.commands[name]?.section === 'normal'
  }
  /**
   * Whether a command can be sent now. One that was changed by another can whenever that one can, even if nobody may
   * set it by hand.
   */
  function possible(name: string): boolean {
    const by = shown.value[name]?.by ?? name
    return !held(name) && (by === name ? !barred.value.has(name) : possible(by))
  }

  /**
   * Takes over what somebody sets. It replaces what was set for commands that it changes as well. With `isBack` the
   * units have this value, so that nothing is left to be sent.
   */
  function set(name: string, value: string, isBack: () => boolean) {
    for (const other of Object.keys(spec.along?.(name, value, items.value) ?? {})) wishes.delete(other)
    const limits = masterOf(items.value[name]) && offer.rangeOf(name, values.value)
    const forOthers = limits ? (wishes.get(name) ?? []).filter((each) => !takes(limits, each)) : []
    if (value === UNSET) wish(name)
    else wish(name, ...forOthers, ...(isBack() ? [] : [value]))
    const mode = spec.commands[name]?.mode
    if (mode && wishes.has(name)) under.set(name, values.value[mode])
    for (const other of under.keys()) if (spec.commands[other]?.mode === name) under.set(other, value)
    if (!spec.pairs) return
    for (const [other, item] of Object.entries(items.value))
      if (masterOf(item) === name && !isSet(values.value[other]) && !barred.value.has(other))
        wish(other, String(offer.rangeOf(other, values.value).min))
  }

  /** something that was set does not count any more, since others have chosen another mode */
  const overtaken = computed(() => [...wishes.keys()].some(isOvertaken))

  return {
    wishes,
    overtaken,
    repeated,
    wish,
    giveUp,
    shown,
    values,
    isOff,
    set,
    /** it comes with something else that was set */
    comes: (name: string) => name in along.value,
    disabled: (name: string) => held(name) || barred.value.has(name),
    /** cannot be left out, since it belongs to another command that was set */
    isBound: (name: string) => name in along.value && shown.value[name]?.by !== name,
    /** its value will not be sent because of the other commands, such as "off" */
    rests: (name: string) => !toValue(fixed).includes(name) && !possible(name),
  }
}
export type Wishes = ReturnType<typeof useWishes>
