/*
 * Holds which suggestion is being edited, and which part of it, behind one shared open flag.
 * `edit` has to come first: `setUnits` and `setAt` both go through `change`, which does nothing
 * without it, and which writes to the row or drops it only after the estimate. `opens` turns the
 * same state into a writable flag for one sheet.
 */
import { computed, ref, shallowRef } from 'vue'
import type { SavingUnit } from '@/api/calls/energy'
import { api } from '@/api/client'
import type { Suggestion } from '@/features/energy/suggestions'

type Part = 'units' | 'at'

/** Changes one suggestion at a time: it stays as it was until the cloud has said what the new one saves. */
export function useEdits(drop: (row: Suggestion) => void) {
  const edited = shallowRef<{ row: Suggestion; part: Part }>()
  const open = ref(false)
  const busy = ref(false)

  async function estimate({ kind }: Suggestion, units: readonly SavingUnit[], at: string) {
    const nidList = units.map(({ nid }) => nid)
    const { data } = await (kind === 'off'
      ? api.postModifyTimeOrDevice({ nidList, forgetOffTime: `${at}:00` })
      : api.postModifyTempOrDevice({ nidList, tempSetting: Number(at), tempType: kind }))
    return data ?? 0
  }
  async function change({ units, at }: Partial<Pick<Suggestion, 'units' | 'at'>>) {
    const mine = edited.value
    if (!mine || busy.value) return
    const { row } = mine
    const next = { units: units ?? row.units, at: at ?? row.at }
    busy.value = true
    try {
      const saving = next.units.length ? await estimate(row, next.units, next.at) : 0
      // `edit` makes a new object each time, so this also notices the same row opened again.
      if (!open.value || edited.value !== mine) return // the sheet was left meanwhile
      // Conflicts were found for the old units and time, so they are emptied along with the
      // change.
      if (next.units.length) Object.assign(row, { ...next, saving, conflicts: [] })
      else drop(row)
      open.value = false
    } catch {
      // the request client has told why; what was chosen stays
    } finally {
      busy.value = false
    }
  }
  return {
    row: computed(() => edited.value?.row),
    busy,
    edit(row: Suggestion, part: Part) {
      edited.value = { row, part }
      open.value = true
    },
    setUnits: (units: readonly SavingUnit[]) => change({ units }),
    setAt: (at: string) => change({ at }),
    opens: (part: Part, kind?: 'off') =>
      computed({
        // For a row of kind "off", `opens('at', 'off')` compares true with true and shows;
        // `opens('at')` compares true with false and stays shut.
        get: () =>
          open.value &&
          edited.value?.part === part &&
          (part === 'units' || (edited.value.row.kind === 'off') === (kind === 'off')),
        set: (now) => (open.value = now),
      }),
  }
}
