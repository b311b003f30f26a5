/*
 * Puts together the home page for lifts: counts by state, events and repairs. The counts go to the
 * status card and, under other codes, to the project list. A tap on a state or an event leads on
 * to the list of lifts or to the page of events.
 */
import { h, type FunctionalComponent } from 'vue'
import { api } from '@/api/client'
import { homeToDevices } from '@/store/units'
import EventsCard from '@/features/home/EventsCard.vue'
import type { KindHome } from '@/features/home/home'
import StatusCard from '@/features/home/StatusCard.vue'
import { keepCounts } from '@/features/projects/projects'
import { t } from '@/locale'
import { open, switchTab } from '@/shell/stack'
import type { Project } from '@/store/keys'
import RepairCard from './components/RepairCard.vue'
import { counts } from './devices'
import { states } from './unit'

async function statistic({ code }: Project) {
  // Counts that the cloud does not have yet become null, not zeros, so that they differ from a
  // project without lifts.
  const data = await counts(code)
  return { data: data.known ? data : null }
}
/** the numbers that the project list has for the states */
const NUMBERS: Readonly<Record<string, string>> = { normal: '1', fault: '2', maintenance: '3', offline: '0' }

/**
 * The ids are made here, such as 'fault-0': the index keeps them apart, and `onEvent` cuts the
 * `dateType` off again to choose the tab.
 */
async function events({ code: projectCode }: Project) {
  const { data } = await api.getLiftHomeEventList({ projectCode })
  return {
    total: data?.total,
    data: (data?.list ?? []).map(({ dateType, content }, i) => ({
      eventType: { fault: 'fault', event: 'warning' }[dateType] ?? 'news',
      eventTitle: content,
      faultOrWarningId: `${dateType}-${i}`,
    })),
  }
}

const cards: FunctionalComponent = () => [
  h(StatusCard, {
    title: t('pages.lift.statistic.title'),
    states,
    load: statistic,
    // The project list knows the states by number, so 'normal' is handed on as '1' and 'offline'
    // as '0'.
    onCounted: ({ deviceStatus }) =>
      keepCounts({ deviceStatus: deviceStatus?.map((one) => ({ ...one, code: NUMBERS[one.code]! })) }),
    mayLack: true,
    onState: (status) => {
      // The state is left for the list of lifts to pick up, so it is stored before the tab
      // changes.
      homeToDevices.put({ status })
      switchTab('pages/lift/device')
    },
  }),
  h(EventsCard, {
    load: events,
    alike: true,
    onAll: () => open('pages/lift/event/index', { type: 1 }),
    onEvent: (id: string) => open('pages/lift/event/index', { type: 2, tab: id.split('-')[0] }),
  }),
  h(RepairCard),
]

export const home: KindHome = {
  name: 'page.lift.name',
  usage: { page: 'HOME', prefix: 'LIFT' },
  cards,
  certifies: 'asked',
}
