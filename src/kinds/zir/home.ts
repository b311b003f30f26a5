/*
 * Builds the home of a project with indoor units beside heat pumps. The cards write what they
 * count into `held`, and `held` decides which cards are drawn, so the page changes as the counts
 * arrive. With heat pumps alone, the card that counts indoor units is gone; the heat pumps' card
 * then asks for that total too, so that the other cards can return.
 */
import { h, type FunctionalComponent } from 'vue'
import { api } from '@/api/client'
import { offerAfterSale } from '@/features/home/afterSale'
import type { KindHome } from '@/features/home/home'
import StatusCard, { type Counts } from '@/features/home/StatusCard.vue'
import Turning from '@/features/home/Turning.vue'
import { t } from '@/locale'
import { switchTab } from '@/shell/stack'
import { homeToHeatPumps } from '../heatPump/handover'
import { states } from '../heatPump/states'
import { indoorCards, statistic } from '../zef/home'
import { held, onlyHeatPumps } from './held'
import { exactKindOf } from './task'

/** An integrated project: indoor units beside heat pumps. */
const indoor = indoorCards({
  devices: 'pages/zir-device/index',
  schedules: 'pages/zir-schedule/index',
  titles: {
    status: 'page.zir.home.indoorStatus',
    locks: 'page.zir.home.lockedState',
    energy: 'page.zir.home.energy.title',
  },
  kindOf: exactKindOf,
})

const heatPumps = () =>
  h(StatusCard, {
    title: t('page.zir.home.heatpumpDeviceStatus'),
    caption: t('page.heatpump.enableSystemTotal'),
    bare: true,
    states,
    redAtZero: true,
    onState: (status) => {
      // Handed over before the switch, so that it is ready when the tab opens.
      homeToHeatPumps.put({ status })
      switchTab('pages/zir-device/index')
    },
    async load(project) {
      const ask = { deviceTypes: ['commercialHeatPump'], projectId: project.id, staticsType: 1, type: 1 }
      const [{ data }, rooms] = await Promise.all([
        api.postContractRealtimeContractStatistic(ask),
        onlyHeatPumps.value && statistic(project), // their card is not there
      ])
      // `indoor` is undefined if nobody asked for the total. If it was asked for, 0 gives false
      // and 5 gives true.
      return { data: data && { ...data, indoor: rooms ? !!rooms.data?.total : undefined } }
    },
    onCounted({ realtimeStatusTotal, indoor: some }: Counts & { indoor?: boolean }) {
      held.heatPumps = !!realtimeStatusTotal
      // Undefined must not overwrite what the card of the indoor units has counted itself.
      if (some !== undefined) held.indoor = some
    },
  })

/**
 * Reading `held` while drawing makes Vue draw again when it changes.
 */
const cards: FunctionalComponent = () => [
  h(Turning, { count: onlyHeatPumps.value ? 1 : 2, dots: held.indoor && held.heatPumps }, () => [
    !onlyHeatPumps.value && indoor.status((total) => (held.indoor = total > 0)),
    heatPumps(),
  ]),
  ...indoor.others(onlyHeatPumps.value),
]

export const home: KindHome = {
  name: 'page.user.zefDevice',
  usage: { page: 'HOME', looks: 'first', prefix: 'ZEF', projects: true },
  cards,
  certifies: true,
  asks: [offerAfterSale],
}
