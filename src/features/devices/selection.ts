import { computed, markRaw, reactive, ref, shallowRef, watch } from 'vue'
import { CallError, quietly } from '@/api/client'
import { named, namesOf } from '@/features/control/send'
import { useReview } from '@/features/groups/review'
import { t } from '@/locale'
import { dialogs } from '@/shell/dialogs'
import { loading, toast } from '@/shell/notices'
import { onHold } from '@/shell/page'
import { unitsTold } from '@/store/units'
import { same } from '@/utils/same'
import { useSight, type List } from './sight'
import { byId, useTicks, type Unit } from './ticks'

/** ms that a question about chosen units waits for their latest state */
const LOOK_LIMIT = 3000

/** What choosing needs of a kind of equipment. */
export interface Choosable<R extends Unit, F extends object> {
  /** whether a unit can be chosen now */
  selectable(unit: R): boolean
  /** why it cannot, if there is more to say than that it takes no commands now */
  why?(unit: R): string | undefined
  /** the name of its type, where only units of one type can be chosen together */
  typeOf?(unit: R): string
  /** every unit under a filter, loaded or not */
  matches(filter: F): Promise<readonly R[]>
  /** these units as they are now, maybe among others; those that no longer exist are missing */
  read(units: readonly R[]): Promise<readonly R[]>
}

/**
 * The units that somebody has ticked in a list. Whatever moves the list, such as a search, a filter or a new name, only
 * changes which of them are in sight. A tick ends by a tap on it, by "Deselect all", which takes out what the list
 * shows, or when the unit no longer exists: no page can empty a choice by itself. Each unit is held, also after "Select
 * All", so that exactly those are commanded that are counted and named on the screen.
 */
export function useSelection<R extends Unit, F extends object>(
  list: List<R, F>,
  { selectable, why, typeOf = () => '', matches, read }: Choosable<R, F>,
  /** with `once` a command, a new name or another place ends the choice of the units that have got it */
  { once = false } = {},
) {
  const ticks = useTicks<R>()
  const sight = useSight(list)
  const { units: ticked } = ticks
  const first = computed<R | undefined>(() => ticked.value.values().next().value)
  const goesWith = (unit: R, one = first.value) => !one || typeOf(unit) === typeOf(one)
  /** without those that take no commands now: they keep their tick for later */
  const chosen = computed(() => [...ticked.value.values()].filter(selectable))
  /** units that were meant: "Select All" had to leave them out, or they no longer exist */
  const missing = shallowRef<ReadonlyMap<string, { unit: R; gone: boolean }>>(new Map())
  /** the filter whose "Select All" has chosen just these units */
  const whole = shallowRef<F>()
  const filling = ref(false)

  /** ticked units that the list does not show, as far as it is known */
  const hidden = computed<ReadonlySet<string>>((before) =>
    list.stale && before // the rows are still those of the last filter
      ? before
      : new Set([...ticked.value.keys()].filter((nid) => !sight.shows(nid))),
  )
  const away = computed(() => chosen.value.filter(({ nid }) => hidden.value.has(nid)))
  const here = computed(() => chosen.value.filter(({ nid }) => !hidden.value.has(nid)))
  const inOrder = computed(() => [...away.value, ...here.value])
  const all = computed<boolean>((before) => {
    if (list.stale && before !== undefined) return before
    const listed = sight.whole.value
    if (!listed || !ticked.value.size) return false
    const able = [...listed.values(), ...list.rows].filter((unit) => selectable(unit) && goesWith(unit))
    return able.length > 0 && able.every(({ nid }) => ticked.value.has(nid))
  })
  const type = computed<string>((before) => {
    if (list.stale && before !== undefined) return before
    const able = [...(sight.whole.value?.values() ?? list.rows)].filter(selectable)
    const unit = able.find((unit) => goesWith(unit)) ?? able[0]
    return unit ? typeOf(unit) : ''
  })

  // what is ticked may stand further down in a long list, where nobody has looked yet
  const unsure = () => list.state === 'more' && !list.stale && !sight.whole.value && hidden.value.size > 0
  watch(
    () => unsure() && list.filter,
    async (asked) => {
      if (!asked) return
      const units = await quietly(() => matches(asked)).catch(() => undefined) // until then as far as it is loaded
      if (units) sight.learn(asked, units)
    },
  )

  watch(
    () => list.rows,
    (now, before) => {
      const isLonger = now.length > before.length && now[0] === before[0]
      if (!isLonger) ticks.doubt()
      if (ticked.value.size) ticks.renew(now)
    },
    { flush: 'sync' },
  )

  function changed() {
    whole.value = undefined
    if (!ticked.value.size) missing.value = new Map()
  }
  const take = (nids: Iterable<string>) => ticks.take(nids) && changed()
  unitsTold.on((nids) => {
    ticks.doubt()
    sight.doubt()
    ticks.serve(nids)
    if (once) take(nids)
  })

  /** what was tapped while "Select All" looks for its units stays as it was tapped */
  const tapped = new Set<string>()
  /** Ticks a unit or takes its tick away; false if it cannot be chosen, or not with the others. */
  function flip(unit: R): boolean {
    if (!ticks.take([unit.nid])) {
      if (!selectable(unit) || !goesWith(unit)) return false
      ticks.add([unit])
    }
    tapped.add(unit.nid)
    changed()
    return true
  }
  /** Units of another type can only take the place of the chosen ones, which may be out of sight. */
  async function beginAnew(): Promise<boolean> {
    const answer = await dialogs.confirm({
      title: t('control.oneType'),
      content: t('control.chosenNow', { units: namesOf([...ticked.value.values()]) }),
      cancelText: t('control.keepChoice'),
      confirmText: t('control.beginAnew'),
      loses: true,
    })
    if (answer === 'confirm') take([...ticked.value.keys()])
    return answer === 'confirm'
  }

  async function selectAll() {
    const asked = list.filter
    tapped.clear()
    filling.value = true
    try {
      let units = await matches(asked)
      // of a list that is loaded to its end, only what it shows is chosen, and no unit that has come to match since
      if (sight.complete.value && asked === list.filter) units = units.filter(({ nid }) => sight.rows.value.has(nid))
      sight.learn(asked, units)
      const able = units.filter((unit) => selectable(unit) && !tapped.has(unit.nid))
      if (!able.length) return toast(t('control.cannotChoose'))
      if (!able.some((unit) => goesWith(unit)) && !(await beginAnew())) return
      const one = first.value ?? able[0]
      const more = able.filter((unit) => goesWith(unit, one))
      ticks.add(more)
      changed()
      if (ticked.value.size === more.length) whole.value = asked
      const left = units.filter((unit) => !selectable(unit) && goesWith(unit, one))
      missing.value = new Map([...missing.value, ...left.map((unit) => [unit.nid, { unit, gone: false }] as const)])
    } finally {
      filling.value = false
    }
  }

  const looking = ref(false)
  const left = onHold(() => looking.value)
  /**
   * Reads the ticked units again: others may have switched, renamed or deleted them. What no longer exists is no longer
   * chosen. Records that are as new as the list will do if no answer comes soon, unless it has to be `sure`.
   */
  async function look(sure = ticks.inDoubt()) {
    const old = [...ticked.value.values()]
    if (!old.length) return
    // nothing may be tapped meanwhile: what comes next is about this choice
    looking.value = true
    const done = loading()
    const now = await (sure ? read(old) : quietly(() => read(old), LOOK_LIMIT).catch(() => old))
      .then(byId)
      .finally(() => {
        looking.value = false
        done()
      })
    // the cards say the same as the question that comes next
    for (const row of list.rows) if (now.has(row.nid) && !same(now.get(row.nid), row)) list.replace(now.get(row.nid)!)
    const before = chosen.value
    ticks.renew([...now.values()])
    const gone = byId(old.filter(({ nid }) => !now.has(nid)))
    missing.value = new Map([...missing.value, ...[...gone].map(([nid, unit]) => [nid, { unit, gone: true }] as const)])
    ticks.take(gone.keys())
    const still = byId(chosen.value)
    const lost = before.filter(({ nid }) => !still.has(nid))
    if (lost.length) toast(t('control.leftOut', { units: namesOf(lost) }))
  }

  /** The cloud has refused something about these units, so one may be gone: the list and the choice follow. */
  const follow = () => Promise.all([list.load(), look(true)])
  const busy = ref(false)

  const review = useReview((taken) => take([...taken].map(String)))

  return reactive({
    /** the chosen units, those out of sight first */
    list: computed(() => markRaw(inOrder.value)), // raw, since there can be thousands
    count: computed(() => chosen.value.length),
    /** how many of them are out of sight */
    hidden: computed(() => away.value.length),
    first,
    filling,
    busy,
    /** units are chosen, and the screen shows which: they can be commanded */
    ready: computed(() => chosen.value.length > 0 && !filling.value && !list.stale),
    /** whether all units that the list shows are chosen, or some */
    all,
    /** the name of the type that "Select All" chooses, where there are several */
    type,
    some: computed(() => here.value.length > 0),
    whole,
    /** units that were meant, and are not among those that are commanded */
    missed: computed(() => [
      ...[...ticked.value.values()].filter((unit) => !selectable(unit)).map((unit) => ({ unit, gone: false })),
      ...[...missing.value].flatMap(([nid, one]) =>
        !ticked.value.has(nid) && (one.gone || !selectable(sight.rows.value.get(nid) ?? one.unit)) ? one : [],
      ),
    ]),
    has: (nid: string) => ticked.value.has(nid),
    can: (unit: R) => selectable(unit) && goesWith(unit),
    flip,
    /** a tap on a unit: if it cannot be chosen, the user is told why */
    async tap(unit: R) {
      if (flip(unit)) return
      if (!selectable(unit)) toast(why?.(unit) ?? t('control.cannotChoose'))
      else if (await beginAnew()) flip(unit)
    },
    /** "Select All" or, if all are chosen, "Deselect all", for what the list shows */
    async turnAll() {
      if (filling.value) return
      if (!all.value) await selectAll()
      else if (!list.stale) {
        missing.value = new Map([...missing.value].filter(([nid]) => !sight.shows(nid)))
        take([...ticked.value.keys()].filter(sight.shows))
      }
    },
    /** What somebody has chosen before, on another page; `query` if they are all that match it. */
    begin(units: readonly R[], query?: F) {
      ticks.put(new Map([...byId(units), ...ticked.value]))
      changed()
      if (ticked.value.size === units.length) whole.value = query
      ticks.serve(ticked.value.keys())
    },
    /** Does something with the chosen units as they are now. `act` has to keep to those that it is given. */
    async use(act: (units: readonly R[]) => unknown) {
      if (!chosen.value.length || filling.value || list.stale || busy.value) return
      busy.value = true
      try {
        await look()
        if (chosen.value.length && !left()) await act(inOrder.value)
      } catch (error) {
        if (!(error instanceof CallError)) throw error
        if (error.answer) await follow().catch(() => undefined) // the client has said why
      } finally {
        busy.value = false
      }
    },
    follow,
    /** Names the chosen units, for a question about them. */
    named: () => named(inOrder.value, away.value.length),
    /** lists all of them on a page, to take some out */
    review() {
      const group = (id: string, name: string, units: readonly R[]) => ({
        id,
        name,
        groups: [],
        devices: units.map(({ nid, name = nid }) => ({ id: nid, name })),
      })
      const groups = [
        group('away', t('control.away', { n: away.value.length }), away.value),
        group('here', t('control.here'), here.value),
      ]
      review(groups.filter(({ devices }) => devices.length))
    },
  })
}
