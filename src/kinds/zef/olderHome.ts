/*
 * Puts together the home of the older pages: it takes `home` and replaces its cards and some
 * settings. What is not replaced, such as `name` and `usage`, follows `home`.
 */
import { h, type FunctionalComponent } from 'vue'
import { isDomestic } from '@/config/build'
import FaultPrompt from '@/features/faults/FaultPrompt.vue'
import FaultsCard from '@/features/home/FaultsCard.vue'
import type { KindHome } from '@/features/home/home'
import ShortcutsCard from '@/features/home/ShortcutsCard.vue'
import ComfortFeedback from '@/features/powerPlant/ComfortFeedback.vue'
import HomeEntries from './components/HomeEntries.vue'
import NewestRuns from './components/NewestRuns.vue'
import StatusRing from './components/StatusRing.vue'
import { home } from './home'

/**
 * The order here is the order on the page. Where `isDomestic` is false, the place of
 * `ComfortFeedback` stays empty.
 */
const cards: FunctionalComponent = () => [
  h(HomeEntries),
  h(ShortcutsCard, { plusCreates: true }),
  h(StatusRing),
  h(FaultsCard),
  h(NewestRuns),
  isDomestic && h(ComfortFeedback),
  h(FaultPrompt),
]

/** The home at `pages/home/index`, from which the older pages are reached. */
export const olderHome: KindHome = { ...home, cards, greets: true, certifies: false, asks: [], prompts: true }
