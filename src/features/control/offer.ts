import { computed, ref, shallowRef, toValue, type MaybeRefOrGetter } from 'vue'
import type { ActionItem } from '@/api/calls/control'
import { t } from '@/locale'
import { session } from '@/store/session'
import { masterOf, rangeIn, within, type Range } from './ranges'
import { holds } from './showRule'
import {
  isSet,
  LISTED,
  UNSET,
  type CommandSpec,
  type Item,
  type Items,
  type Option,
  type Scene,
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

export interface Subjects<U> {
  scene: Scene
  /** the unit of a single control, or the chosen ones */
  units: MaybeRefOrGetter<readonly U[]>
  /** the temperature range that all chosen units take */
  range?: MaybeRefOrGetter<{ min: number; max: number } | undefined>
}

/**
 * What is on offer: the commands that the cloud lists for these units and that the user may give, which values they can
 * have, and which the units have now. It does not know what somebody has set: values `beside` a command are handed in.
 */
export function useOffer<U extends { nid?: string }>(spec: CommandSpec<U>, { scene, units, range }: Subjects<U>) {
  const { one = false, complete = false, zeros } = SCENES[scene]
  const unit = () => (one ? toValue(units)[0] : undefined)
  const ready = ref(false)
  const failed = ref(false)
  /** all commands that the cloud lists, also those that the user may not give: their locks count all the same */
  const loaded = shallowRef<Items>({})
  const common = computed(() => (scene === 'batch' && spec.common?.(toValue(units))) || {})
  /** what the units have, whatever is set here; "unset" where they differ */
  const has = (name: string) => (one ? String(loaded.value[name]?.value ?? '') : (common.value[name] ?? UNSET))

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

  let loads = 0
  /** `taken` is called with the new list in place; not if another one was asked for meanwhile */
  async function load(taken: () => void) {
    const mine = ++loads
    failed.value = false
    try {
      const items = await spec.load({ nid: unit()?.nid, scene, units: toValue(units) })
      if (mine !== loads) return
      loaded.value = Object.fromEntries(items.filter(({ name }) => name).map((item) => [item.name, prepare(item)]))
      taken()
      ready.value = true
    } catch {
      if (mine === loads) failed.value = true
    }
  }
  /** The unit has these values now: it has obeyed. */
  function obeyed(values: readonly (readonly [name: string, value: string])[]) {
    const now = { ...loaded.value }
    for (const [name, value] of values) if (now[name]) now[name] = { ...now[name], value }
    loaded.value = now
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

  /** the values to choose from */
  const optionsOf = (name: string) => items.value[name]?.options.filter(({ value }) => !lacking(name, value)) ?? []

  /** what a lock of the unit leaves of the range, to be told under the figure */
  function lockLeaves(name: string, beside: Values) {
    const left = one ? spec.lockedRange?.(name, beside, loaded.value) : undefined
    return left?.min === undefined && left?.max === undefined ? undefined : left
  }

  /** the range of a figure, as far as the other values, the units' common range and their locks allow */
  function rangeOf(name: string, beside: Values): Range {
    const shared = scene === 'batch' && name === 'tempSetting' ? toValue(range) : undefined
    const master = masterOf(loaded.value[name])
    const modes = scene === 'batch' && master && !isSet(beside[master]) ? spec.modes?.(toValue(units)) : undefined
    const each = modes?.map((mode) => rangeIn(loaded.value, name, { ...beside, [master!]: mode }, shared)) ?? []
    return within(rangeIn(loaded.value, name, beside, shared), shared, lockLeaves(name, beside), ...each)
  }

  /** the values that suit the other commands; `OptionGrid` draws the rest pale */
  function allowed(name: string, beside: Values): ReadonlySet<string> | undefined {
    const rules = one ? items.value[name]?.relateCtrl : undefined
    if (!rules) return undefined
    return new Set(
      rules.flatMap(
        ({ fromCtrlName, value }) =>
          value.find(({ masterValue }) => masterValue === beside[fromCtrlName])?.slaveValue ?? [],
      ),
    )
  }

  /** the locks of a single unit that force a value on a command, and which */
  function locksOn(name: string): readonly { name: string; lockSetMapping: Record<string, string> }[] {
    try {
      return JSON.parse((one && loaded.value[name]?.lockConfig) || '[]') as []
    } catch {
      return []
    }
  }
  /** the value that a lock of the unit forces on a command */
  const forced = (name: string) =>
    locksOn(name)
      .map((lock) => lock.lockSetMapping[loaded.value[lock.name]?.origin || NO_LOCK])
      .findLast((value) => value !== undefined)
  /** the way to lock a single unit that leaves it as it is: in its own mode, for example */
  const keeping = (lock: string) =>
    Object.keys(loaded.value)
      .flatMap((name) =>
        locksOn(name).flatMap((one) =>
          one.name === lock
            ? Object.keys(one.lockSetMapping).filter((way) => one.lockSetMapping[way] === has(name))
            : [],
        ),
      )
      .find((way) => optionsOf(lock).some(({ value }) => value === way))

  /** what a command begins with once it is added: its usual value, else its first option or the middle of its range */
  function usualOf(name: string, beside: Values): string {
    const { usual = '', look } = spec.commands[name] ?? {}
    const options = optionsOf(name)
    if (look === 'lock' && !options.length) return '1'
    const { min, max } = rangeOf(name, beside)
    // a lock that is added to the command begins as locked, not as unlocked
    const first = spec.commands[name]?.scale
      ? options[(options.length - 1) >> 1]
      : (options.find(({ value }) => value !== '0') ?? options[0])
    const isOffered = options.length
      ? options.some(({ value }) => value === usual)
      : usual && +usual >= min && +usual <= max
    return isOffered ? usual : (keeping(name) ?? first?.value ?? String(Math.round((min + max) / 2)))
  }

  /** a measured value to stand beside a figure */
  function reading(name: string) {
    const subject = unit()
    return subject && spec.reading?.(name, subject)
  }

  return {
    one,
    complete,
    unit,
    units: () => toValue(units),
    ready,
    failed,
    loaded,
    items,
    has,
    load,
    obeyed,
    optionsOf,
    lockLeaves,
    rangeOf,
    allowed,
    forced,
    usualOf,
    reading,
    /** commands that have to be sent with every other one */
    renewed: () => (complete ? [] : (spec.renews?.(toValue(units)) ?? [])),
  }
}
export type Offer<U> = ReturnType<typeof useOffer<U & { nid?: string }>>
