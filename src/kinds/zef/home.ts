/*
 * Builds the home page for projects with indoor units out of cards that load their own figures.
 * `indoorCards` makes the cards from the routes and titles it is given, so that another kind of
 * project can use them with its own. A tap on a state, mode or lock leaves a filter in
 * `homeToDevices` and switches to the tab with the units, while events and runs open pages
 * directly. `home` joins the cards with the settings of the page.
 */
import { defineAsyncComponent, h, type FunctionalComponent } from 'vue'
import type { TaskRow } from '@/api/calls/tasks'
import { api } from '@/api/client'
import { isDomestic } from '@/config/build'
import type { Route } from '@/config/pages'
import type { Filter } from '@/features/airUnits/airUnits'
import { modeOf, unitStates } from '@/features/home/counts'
import { homeToDevices } from '@/store/units'
import { offerAfterSale } from '@/features/home/afterSale'
import EnergyCard from '@/features/home/EnergyCard.vue'
import EventsCard from '@/features/home/EventsCard.vue'
import type { KindHome } from '@/features/home/home'
import LocksCard from '@/features/home/LocksCard.vue'
import RunsCard from '@/features/home/RunsCard.vue'
import { guideToShortcuts } from '@/features/home/shortcutGuide'
import ShortcutsCard from '@/features/home/ShortcutsCard.vue'
import StatusCard from '@/features/home/StatusCard.vue'
import { keepCounts } from '@/features/projects/projects'
import { t, type TextKey } from '@/locale'
import { open, switchTab } from '@/shell/stack'
import type { Project } from '@/store/keys'
import SeasonSheet from './components/SeasonSheet.vue'
import { remindOfSeason } from './season'

/** The locks that the statistic counts, each with the filters by which the list finds the units that have it. */
const LOCKS: [key: string, label: TextKey, ...filter: string[]][] = [
  ['lockOn', 'page.device.respOn', 'lockOn'],
  ['lockOff', 'page.device.detail.onlyLockedOff', 'lockOff'],
  ['lockCoolingTempLower', 'page.device.lockLowTempInRefrigeration', 'isLockCoolingTempLower'],
  ['lockHeatingTempUpper', 'page.device.lockUpTempInHeating', 'isLockHeatingTempUpper'],
  ['lockMode', 'page.device.detail.lockedMode', 'lockMode-1', 'lockMode-2', 'lockMode-3'],
  ['lockFanSpeed', 'page.device.detail.lockedWindSpeed', 'lockFanSpeed'],
  ['lockRemoteController', 'page.device.disableRemoteControl', 'lockRemoteController'],
  ['lockLineController', 'page.device.disableLineControl', 'lockLineController'],
]

/**
 * Has the shape of a card's `load`: it takes the whole project and uses the id alone.
 */
export const statistic = ({ id: projectId }: Project) =>
  api.postRealtimeContractStatistic({ projectId, deviceType: 'indoor' })

/** The cards of a project with indoor units, which an integrated project has too. */
export function indoorCards(given: {
  /** the tab that lists the units */
  devices: Route
  /**
   * The page that the card of runs opens for its schedules.
   */
  schedules: Route
  titles: { status: TextKey; locks: TextKey; energy: TextKey }
  /**
   * Without it the status card gets no `modeOf`.
   */
  modes?: boolean
  /** names the kind of units that a schedule ran on, in projects with several */
  kindOf?(row: TaskRow): string | undefined
}) {
  // The filter is put down before the tab is switched, so that it is already there when the list
  // comes up.
  const toDevices = (filter: Partial<Filter>) => {
    homeToDevices.put(filter)
    switchTab(given.devices)
  }
  // These are functions, not finished cards: `t` runs inside them, so the titles are translated
  // when the cards are rendered, not when the module loads.
  return {
    /** `counted` hears how many units there are */
    status: (counted?: (total: number) => void) =>
      h(StatusCard, {
        title: t(given.titles.status),
        states: unitStates,
        load: statistic,
        // The counts are kept for the projects whether or not a caller listens; `counted` hears 0
        // if the total is missing.
        onCounted(counts) {
          keepCounts(counts)
          counted?.(counts.total ?? 0)
        },
        modeOf: given.modes ? modeOf : undefined,
        onState: (status) => toDevices({ status }),
        // A mode is looked for among units of status "1" only, whereas a tapped state comes
        // without a mode.
        onMode: (mode) => toDevices({ runMode: [mode], status: '1' }),
      }),
    /** `none`: without those that are about indoor units alone */
    others: (none = false) => [
      ...(none
        ? []
        : [
            h(LocksCard, {
              title: t(given.titles.locks),
              locks: LOCKS.map(([key, label, ...filter]) => ({ key, label: t(label), filter })),
              load: ({ id: projectId }) => api.postLockRunStatistic({ projectId, deviceType: 'indoor' }),
              onCounted: remindOfSeason,
              // One row can stand for several filters: the one for locked modes brings
              // "lockMode-1", "lockMode-2" and "lockMode-3" together. The key of a row belongs to
              // the statistic and may differ from the filter, as with "lockCoolingTempLower" and
              // "isLockCoolingTempLower".
              onLock: (filter) => toDevices({ locks: filter }),
            }),
            h(ShortcutsCard),
            h(EnergyCard, { title: t(given.titles.energy) }),
          ]),
      h(EventsCard, {
        load: ({ id: projectId }) => api.getUnreadEventList({ projectId }),
        onAll: () => open('pages/zef-event/index'),
        onEvent: (fid) => open('pages/fault/fault-detail/index', { type: 1, fid }),
      }),
      h(RunsCard, {
        load: api.getScheduleTaskList,
        kindOf: given.kindOf,
        onAll: () => open('pages/reports/report-list/index', { type: 1 }),
        onRun: (tid) => open('pages/reports/task-detail/index', { type: 1, tid }),
        onSchedules: () => open(given.schedules),
      }),
      h(SeasonSheet),
    ],
  }
}

const indoor = indoorCards({
  devices: 'pages/zef-device/index',
  schedules: 'pages/zef-schedule/index',
  titles: { status: 'home.statusNow', locks: 'page.home.lockedState', energy: 'page.zef.energy.title' },
  modes: true,
})
// loaded apart from the home, since few projects take part in the tasks of the grid
const PlantCard = defineAsyncComponent(() => import('@/features/powerPlant/PlantCard.vue'))
/**
 * `others` is called without an argument, so the cards for locks, shortcuts and energy are
 * included. Where `isDomestic` is false, Vue renders nothing in the last place and the code of
 * `PlantCard` is not fetched.
 */
const cards: FunctionalComponent = () => [indoor.status(), ...indoor.others(), isDomestic && h(PlantCard)]

/**
 * The older home spreads this object and replaces `cards`, `certifies` and `asks`; `name` and
 * `usage` hold for both.
 */
export const home: KindHome = {
  name: 'page.user.zefDevice',
  usage: { page: 'HOME', looks: 'first', prefix: 'ZEF', projects: true },
  cards,
  certifies: true,
  asks: [guideToShortcuts, offerAfterSale],
}
