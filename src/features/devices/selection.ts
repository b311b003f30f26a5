import { computed, markRaw, reactive, ref, watch } from 'vue'
import { CallError, quietly } from '@/api/client'
import { named, namesOf } from '@/features/control/send'
import { useReview } from '@/features/groups/review'
import { t } from '@/locale'
import { dialogs } from '@/shell/dialogs'
import { toast } from '@/shell/notices'
import { unitsTold } from '@/store/units'
import { useLook } from './look'
import { useSelectAll } from './selectAll'
import { useSight, type List } from './sight'
import { byId, useTicks, type Choosable, type Unit } from './ticks'

/**
 * The units that somebody has ticked in a list. Whatever moves the list, such as a search, a filter or a new name, only
 * changes which of them are in sight. A tick ends by a tap on it, by "Deselect all", which takes out what the list
 * shows, or when the unit no longer exists: no page can empty a choice by itself. Each unit is held, also after "Select
 * All", so that exactly those are commanded that are counted and named on the screen.
 */
export function useSelection<R extends Unit, F extends object>(
  list: List<R, F>,
  kind: Choosable<R, F>,
  /** with `once` a command, a new name or another place ends the choice of the units that have got it */
  { once = false } = {},
) {
  const { selectable, why, typeOf = () => '', matches } = kind
  const ticks = useTicks<R, F>()
  const sight = useSight(list)
  const { units: ticked, first, missing, whole, take } = ticks
  const goesWith = (unit: R, one = first.value) => !one || typeOf(unit) === typeOf(one)
  /** without those that take no commands now: they keep their tick for later */
  const chosen = computed(() => [...ticked.value.values()].filter(selectable))

  /** ticked units that the list does not show, as far as it is known */
  const hidden = computed<ReadonlySet<string>>((before) =>
    list.stale && before // the rows are still those of the last filter
      ? before
      : new Set([...ticked.value.keys()].filter((nid) => !sight.shows(nid))),
  )
  const away = computed(() => chosen.value.filter(({ nid }) => hidden.value.has(nid)))
  const here = computed(() => chosen.value.filter(({ nid }) => !hidden.value.has(nid)))
  const inOrder = computed(() => [...away.value, ...here.value])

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
      if (ticked.value.size) ticks.renew(now, isLonger ? 0 : Date.now())
    },
    { flush: 'sync' },
  )

  unitsTold.on((nids) => {
    ticks.doubt()
    sight.doubt()
    ticks.serve(nids)
    if (once) take(nids)
  })

  /** Ticks a unit or takes its tick away; false if it cannot be chosen, or not with the others. */
  function flip(unit: R): boolean {
    if (!ticks.take([unit.nid])) {
      if (!selectable(unit) || !goesWith(unit)) return false
      ticks.add([unit])
    }
    spare(unit.nid)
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

  const { all, type, filling, spare, turnAll } = useSelectAll(list, kind, { ticks, sight, goesWith, beginAnew })
  const { look, left } = useLook(list, kind, ticks)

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
    turnAll,
    /** What somebody has chosen before, on another page; `query` if they are all that match it. */
    begin(units: readonly R[], query?: F) {
      ticks.put(new Map([...byId(units), ...ticked.value]))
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
