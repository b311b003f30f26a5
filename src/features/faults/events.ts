import { computed, ref, shallowRef } from 'vue'
import type { Envelope } from '@/api/calls'
import type { FaultAsk, FaultCounts, FaultRecord } from '@/api/calls/faults'
import { api } from '@/api/client'
import { keepFresh } from '@/api/fresh'
import type { PagedCall } from '@/api/pages'
import { usage } from '@/api/usage'
import type { Route } from '@/config/pages'
import { usePagedList } from '@/features/lists/pagedList'
import type { FaultyUnit } from '@/features/repair/order'
import { t, type TextKey } from '@/locale'
import { dialogs } from '@/shell/dialogs'
import { loading } from '@/shell/notices'
import { session } from '@/store/session'
import type { MessageKind } from './messages'

/** A filter for the list of faults; the first one shows all. */
export interface FaultChip {
  code: string
  label: TextKey
  ask: Pick<FaultAsk, 'devType' | 'deviceType'>
  count: keyof FaultCounts
}

/** The events of a kind of equipment. */
export interface EventKind {
  chips: readonly FaultChip[]
  page: PagedCall<FaultAsk, FaultRecord>
  /** how many there are under each chip */
  counts?: () => Promise<Envelope<FaultCounts>>
  detail: Route
  history: Route
  repair(units: readonly FaultyUnit[]): void
  /**
   * The page and the repair form for a fault of another kind of equipment, where a list holds several kinds. `chip` is
   * the chosen one, which may say what all its faults are about.
   */
  other?(fault: FaultyUnit, chip?: string): Pick<EventKind, 'detail' | 'repair'> | undefined
  /** many faults can be reported in one order */
  batch?: boolean
  messages: MessageKind
}

export const projectId = () => session.project.value?.id ?? ''

/** The chips with their counts, and the faults under the chosen one. */
export function useFaults({ chips, page, counts }: Pick<EventKind, 'chips' | 'page' | 'counts'>, eventType = 'fault') {
  const faults = usePagedList(page, { once: true })
  const code = ref('')
  const counted = shallowRef<Partial<FaultCounts>>() // undefined before the first answer
  const current = computed(() => chips.find((chip) => chip.code === code.value) ?? chips[0]!)

  const load = () => faults.load({ projectId: projectId(), eventType, ...current.value.ask })
  async function count() {
    const answer = await counts?.().catch(() => undefined) // the last counts stay
    if (answer?.data) counted.value = answer.data
  }
  /** on a return the loaded rows are only renewed, so that the reader keeps their place */
  const again = keepFresh(async (returned) => {
    await Promise.all([returned && faults.rows.value.length ? faults.refresh(true) : load(), count()])
  })
  return {
    /** loading it again loads the counts, too */
    list: { ...faults, load: () => again() },
    current,
    chips: computed(() =>
      chips.map((chip) => ({
        ...chip,
        label: t(chip.label),
        value: counted.value && (counted.value[chip.count] ?? 0),
      })),
    ),
    /** how many there are under the chosen chip */
    count: computed(() => counted.value?.[current.value.count] ?? 0),
    async choose(next: string) {
      code.value = next
      await load()
    },
    /** the list and its counts */
    again: () => again(),
    /** the same, under the first chip */
    async begin() {
      code.value = ''
      await again()
    },
  }
}

/** Opens one order for every fault under a chip that nobody has reported yet. */
export async function repairAll({ code, ask: { devType } }: FaultChip, kind: Pick<EventKind, 'repair' | 'other'>) {
  usage.click('FAULT', 'ZEF_PLRX', '批量报修')
  const done = loading(t('common.loading'))
  try {
    const { data = [] } = await api.allFault({ projectId: projectId(), devType })
    // the cloud parts the units of air conditioning only
    const faults = devType || !code ? data : data.filter((fault) => kind.other?.(fault))
    const [first] = faults
    if (first) return (faults.every((fault) => kind.other?.(fault)) ? kind.other!(first)! : kind).repair(faults)
  } catch {
    return // the client has said why
  } finally {
    done()
  }
  await dialogs.alert({
    title: t('common.prompt'),
    content: t('page.fault.faultDeviceEmptyTip'),
    confirmText: t('page.device.detail.close'),
  })
}
