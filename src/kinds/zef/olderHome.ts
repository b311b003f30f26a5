import { h, type FunctionalComponent } from 'vue'
import { api } from '@/api/client'
import { isDomestic } from '@/config/build'
import { unitStates } from '@/features/airUnits/counts'
import { homeToDevices } from '@/features/devices/handover'
import FaultPrompt from '@/features/faults/FaultPrompt.vue'
import FaultsCard from '@/features/home/FaultsCard.vue'
import type { KindHome } from '@/features/home/home'
import RunsCard from '@/features/home/RunsCard.vue'
import ShortcutsCard from '@/features/home/ShortcutsCard.vue'
import StatusCard from '@/features/home/StatusCard.vue'
import ComfortFeedback from '@/features/powerPlant/ComfortFeedback.vue'
import { t } from '@/locale'
import { open } from '@/shell/stack'
import HomeEntries from './components/HomeEntries.vue'
import { home, statistic } from './home'
import { askedText } from './shortcut'

const cards: FunctionalComponent = () => [
  h(HomeEntries),
  h(ShortcutsCard, { told: askedText, creates: true }),
  h(StatusCard, {
    title: t('page.home.indoorRun'),
    unit: t('page.home.chartNumUnit'),
    states: unitStates,
    load: statistic,
    onState(status) {
      homeToDevices.put({ status })
      open('pages/device/index')
    },
  }),
  h(FaultsCard),
  h(RunsCard, {
    load: api.getScheduleTaskList,
    onAll: () => open('pages/reports/report-list/index', { type: 1 }),
    onRun: (tid) => open('pages/reports/task-detail/index', { type: 1, tid }),
    onSchedules: () => open('pages/schedule/home/index'),
  }),
  isDomestic && h(ComfortFeedback),
  h(FaultPrompt),
]

/** The home that these projects had before: more of a menu, less of a report. */
export const olderHome: KindHome = { ...home, cards, asks: [], prompts: true }
