/*
 * Describes the home page of air compressors as data for the common home: a board of states, the
 * list of machines and a prompt for unread faults. The `plant` of this kind supplies the filter,
 * the kind and the page of faults, so that the cards ask about the same machines as the other
 * pages.
 */
import { h, type FunctionalComponent } from 'vue'
import { api } from '@/api/client'
import FaultPrompt from '@/features/faults/FaultPrompt.vue'
import type { KindHome } from '@/features/home/home'
import { unread } from '@/features/plant/faults/faults'
import Machines from '@/features/plant/home/Machines.vue'
import StatusBoard from '@/features/plant/home/StatusBoard.vue'
import { t } from '@/locale'
import { switchTab } from '@/shell/stack'
import { colour } from '@/shell/theme'
import type { Project } from '@/store/keys'
import { plant } from './plant'

const statistic = ({ id: projectId }: Project) => api.getWaterDeviceStatistic({ projectId, ...plant.filter })

/**
 * Texts and colours are asked for at each render, not once on import, when language and theme may
 * not be ready yet.
 */
const cards: FunctionalComponent = () => [
  h(StatusBoard, {
    title: t('pages.air-compressor.index.realtimeStatus'),
    states: [
      { code: '1', colour: colour('newTheme_blue5'), glyph: 'ti-circle-filled' },
      { code: '6', colour: colour('newTheme_border1'), glyph: 'ti-circle' },
      { code: '2', colour: colour('newTheme_red1'), glyph: 'ti-alert-triangle-filled', bad: true },
      { code: '0', colour: colour('newTheme_gray1'), glyph: 'ti-ban' },
    ],
    load: statistic,
  }),
  h(Machines, { plant, title: t('pages.home.deviceList') }),
  h(FaultPrompt, { ask: () => unread(plant), enter: () => switchTab(plant.pages.faults), type: plant.kind }),
]

export const home: KindHome = {
  name: 'page.user.airCompressorDevice',
  usage: { page: 'WATER_HOME', looks: 'untimed' },
  cards,
  guide: 'pages/guide/air-compressor/step1',
  prompts: true,
}
