/*
 * Builds the start page of the chillers and describes it to the home feature. The status board
 * gets its counts through statistic for the project it is handed, while the machine list and the
 * fault prompt both work on plant.
 */
import { h, type FunctionalComponent } from 'vue'
import { api } from '@/api/client'
import ServiceButton from '@/components/ServiceButton.vue'
import FaultPrompt from '@/features/faults/FaultPrompt.vue'
import type { KindHome } from '@/features/home/home'
import { unread } from '@/features/plant/faults/faults'
import Machines from '@/features/plant/home/Machines.vue'
import StatusBoard from '@/features/plant/home/StatusBoard.vue'
import { t } from '@/locale'
import { switchTab } from '@/shell/stack'
import type { Project } from '@/store/keys'
import { plant, states } from './plant'

const TYPES = [
  'centrifugalChiller',
  'scrollChiller',
  'airCooledChiller',
  'waterCooledChiller',
  'magneticLevitationChiller',
]
/**
 * The counts cover just the device types in TYPES; a type missing there is not asked for.
 */
const statistic = ({ id: projectId }: Project) =>
  api.postContractRealtimeContractStatistic({ projectId, deviceTypes: TYPES, staticsType: 1, type: 1 })

/**
 * ask and enter are functions, so rendering the cards neither fetches the unread faults nor
 * switches the tab.
 */
const cards: FunctionalComponent = () => [
  h(StatusBoard, { title: t('pages.water.index.realtimeStatus'), states, load: statistic, ring: true }),
  h(Machines, { plant, title: t('pages.water.deviceList') }),
  h(ServiceButton),
  h(FaultPrompt, { ask: () => unread(plant), enter: () => switchTab(plant.pages.faults), type: plant.kind }),
]

export const home: KindHome = {
  name: 'page.user.waterDevice',
  usage: { page: 'WATER_HOME', looks: 'untimed' },
  greets: true,
  cards,
  guide: 'pages/guide/water/step1',
  prompts: true,
}
