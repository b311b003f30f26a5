import { computed, ref } from 'vue'
import { t } from '@/locale'
import { toast } from '@/shell/notices'
import type { List, Sight } from './sight'
import type { Choosable, Ticks, Unit } from './ticks'

interface Choice<R extends Unit, F extends object> {
  ticks: Ticks<R, F>
  sight: Sight<R, F>
  /** whether units can be chosen together; without another one, with those that are */
  goesWith(unit: R, one?: R): boolean
  /** asks whether the chosen units may be let go for some of another type */
  beginAnew(): Promise<boolean>
}

/** "Select All" and, once all are chosen, "Deselect all", for what the list shows under its filter, loaded or not. */
export function useSelectAll<R extends Unit, F extends object>(
  list: List<R, F>,
  { selectable, typeOf, matches }: Choosable<R, F>,
  { ticks, sight, goesWith, beginAnew }: Choice<R, F>,
) {
  const filling = ref(false)
  /** what was tapped meanwhile stays as it was tapped */
  const tapped = new Set<string>()

  const all = computed<boolean>((before) => {
    if (list.stale && before !== undefined) return before
    const listed = sight.whole.value
    if (!listed || !ticks.units.value.size) return false
    const able = [...listed.values(), ...list.rows].filter((unit) => selectable(unit) && goesWith(unit))
    return able.length > 0 && able.every(({ nid }) => ticks.units.value.has(nid))
  })
  const type = computed<string>((before) => {
    if (!typeOf) return ''
    if (list.stale && before !== undefined) return before
    const able = [...(sight.whole.value?.values() ?? list.rows)].filter(selectable)
    const unit = able.find((unit) => goesWith(unit)) ?? able[0]
    return unit ? typeOf(unit) : ''
  })

  async function fill() {
    const asked = list.filter
    let units = await matches(asked)
    // of a list that is loaded to its end, only what it shows is chosen, and no unit that has come to match since
    if (sight.complete.value && asked === list.filter) units = units.filter(({ nid }) => sight.rows.value.has(nid))
    sight.learn(asked, units)
    const able = units.filter((unit) => selectable(unit) && !tapped.has(unit.nid))
    if (!able.length) return toast(t('control.cannotChoose'))
    if (!able.some((unit) => goesWith(unit)) && !(await beginAnew())) return
    const one = ticks.first.value ?? able[0]
    const more = able.filter((unit) => goesWith(unit, one))
    ticks.add(more, Date.now())
    if (ticks.units.value.size === more.length) ticks.whole.value = asked
    ticks.miss(units.filter((unit) => !selectable(unit) && goesWith(unit, one)))
  }

  return {
    filling,
    all,
    /** the name of the type that "Select All" chooses, where there are several */
    type,
    /** to be called for each unit that is tapped by itself */
    spare: (nid: string) => void tapped.add(nid),
    async turnAll() {
      if (filling.value) return
      if (all.value) {
        if (list.stale) return
        ticks.missing.value = new Map([...ticks.missing.value].filter(([nid]) => !sight.shows(nid)))
        return void ticks.take([...ticks.units.value.keys()].filter(sight.shows))
      }
      tapped.clear()
      filling.value = true
      await fill().finally(() => (filling.value = false))
    },
  }
}
