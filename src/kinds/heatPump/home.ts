/*
 * Describes the home page for heat pumps: its cards, and what it asks or tells the user. A tap on
 * a state in the status card hands that state to the device list and switches to its tab. The
 * questions come one after another, and an opened guide ends the chain.
 */
import { h, type FunctionalComponent } from 'vue'
import { api } from '@/api/client'
import { isDomestic } from '@/config/build'
import type { KindHome } from '@/features/home/home'
import StatusCard from '@/features/home/StatusCard.vue'
import { keepCounts } from '@/features/projects/projects'
import { t } from '@/locale'
import { dialogs } from '@/shell/dialogs'
import { open, switchTab, top } from '@/shell/stack'
import type { Project } from '@/store/keys'
import ColdWarning from './components/ColdWarning.vue'
import HomeEntries from './components/HomeEntries.vue'
import HomeFaults from './components/HomeFaults.vue'
import HomeLog from './components/HomeLog.vue'
import { DEVICE_TYPE, type Filter } from './devices'
import { homeToHeatPumps } from './handover'
import { askToCollect } from './consent'
import { offerGuide } from './guide'
import { states } from './states'

const statistic = ({ id: projectId }: Project) =>
  api.postContractRealtimeContractStatistic({ deviceTypes: [DEVICE_TYPE], projectId, staticsType: 1, type: 1 })

/** Tells the user of faults. How often it names the same one again is set on the page `heatpump-fault-notify`. */
async function tellFaults({ code: projectCode = '' }: Project) {
  // Remembered before the call, as the user may go elsewhere while it runs.
  const home = top()
  const { data } = await api.getAppFaultNotify({ projectCode }, { quiet: true })
  if (!data?.length || top() !== home) return // never over a page that has been opened meanwhile
  // At most two devices are named: three faults give the first two names and then the words for
  // others.
  const names = data.slice(0, 2).map(({ deviceName }) => deviceName)
  const more = data.length > 2 ? t('page.heatpump.home.andOthers') : ''
  const answer = await dialogs.confirm({
    sudden: true,
    title: t('common.prompt'),
    content: `${names.join(t('page.device.detail.separator'))}${more}: ${t('page.heatpump.home.realTimeFaultTips')}`,
    cancelText: t('page.device.detail.close'),
    confirmText: t('page.home.lookDetail'),
  })
  if (answer === 'confirm') open('pages/heatpump-fault/real-time-fault/index')
}

const cards: FunctionalComponent = () => [
  h(HomeEntries),
  h(StatusCard, {
    title: t('page.heatpump.indoorStatus'),
    caption: t('page.heatpump.statusDeviceTotal'),
    states,
    shares: true,
    load: statistic,
    onCounted: keepCounts,
    // The state is put down before the switch, so that the list can find it on arrival.
    onState: (status) => {
      homeToHeatPumps.put({ status } satisfies Partial<Filter>)
      switchTab('pages/heatPump-device/index')
    },
  }),
  h(HomeFaults),
  h(HomeLog),
  isDomestic ? h(ColdWarning) : undefined,
]

export const home: KindHome = {
  name: 'page.heatPump.name',
  usage: { page: 'HEATPUMP_HOME', looks: 'each' },
  greets: true,
  cards,
  asks: [
    async (project) => {
      // The guide is a page of its own, so neither dialog may follow it.
      if (await offerGuide()) return
      // Awaited, so that the dialog about faults does not open while this one still waits for an
      // answer.
      await askToCollect()
      // A failed call for faults is dropped here, as the home page can do without this notice.
      await tellFaults(project).catch(() => undefined)
    },
  ],
}
