/*
 * Lays out the home page of fan-coils as three cards: states, events and runs. The cards get
 * functions to load their data and to open pages. Taps on a state or a mode go through
 * `toDevices`, which leaves a filter in `homeToDevices` and switches to the tab of devices.
 */
import { h, type FunctionalComponent } from 'vue'
import { api } from '@/api/client'
import type { Filter } from '@/features/airUnits/airUnits'
import { modeOf, unitStates } from '@/features/home/counts'
import { homeToDevices } from '@/store/units'
import EventsCard from '@/features/home/EventsCard.vue'
import type { KindHome } from '@/features/home/home'
import RunsCard from '@/features/home/RunsCard.vue'
import StatusCard from '@/features/home/StatusCard.vue'
import { keepCounts } from '@/features/projects/projects'
import { t } from '@/locale'
import { open, switchTab } from '@/shell/stack'
import type { Project } from '@/store/keys'
import { units } from './devices'

/**
 * Asks through `units.counts`, which adds the project's code from the session.
 */
const statistic = ({ id: projectId }: Project) => units.counts({ projectId, deviceType: units.deviceType })

function toDevices(filter: Partial<Filter>) {
  // The filter must be left before the switch, as the tab's path does not carry it.
  homeToDevices.put(filter)
  switchTab('pages/fcu/device/index')
}

const cards: FunctionalComponent = () => [
  h(StatusCard, {
    title: t('home.statusNow'),
    states: unitStates,
    load: statistic,
    onCounted: keepCounts,
    modeOf,
    onState: (status) => toDevices({ status }),
    // A mode also sets the status to '1': mode m gives `{ runMode: [m], status: '1' }`.
    onMode: (mode) => toDevices({ runMode: [mode], status: '1' }),
  }),
  h(EventsCard, {
    // Passes on only the id of the project.
    load: ({ id: projectId }) => api.getUnreadEventListFCU({ projectId }),
    onAll: () => open('pages/fcu/event/index'),
    onEvent: (fid) => open('pages/fcu/event/fault-detail', { type: 1, fid }),
  }),
  h(RunsCard, {
    load: api.getScheduleTaskListFCU,
    onAll: () => open('pages/fcu/report-list/index', { type: 1 }),
    onRun: (tid) => open('pages/fcu/task-detail/index', { type: 1, tid }),
    onSchedules: () => open('pages/fcu/schedule/index'),
  }),
]

export const home: KindHome = {
  name: 'pages.user.index.风机盘管',
  usage: { page: 'FCU_HOME', looks: 'first', prefix: 'FCU', projects: true },
  cards,
  certifies: true,
}
