import type { TextKey } from '@/locale/keys'
import type { Route } from './pages'

export type KindId = 'zef' | 'zir' | 'heatPump' | 'water' | 'air-compressor' | 'lift' | 'fengjipanguan'

/** The cloud's types of projects. An integrated project names those of the equipment in it. */
export type ProjectType = '100' | '129' | '135' | '201' | '203' | '299' | 'fengjipanguan'

/** What the whole app must know of a kind of equipment without loading its folder. */
export interface Kind {
  /** project types of this kind; the first is saved with the last project */
  codes: readonly ProjectType[]
  /** the cloud's permission flag */
  flag: string
  home: Route
  /** indexes in `tabItems` */
  tabs: readonly number[]
  /** a second home, with tabs of its own, for whoever chose the model "nhmodel" */
  energyHome?: Pick<Kind, 'home' | 'tabs'>
  /** heat pumps may stand in its projects */
  heatPumps?: true
  /** everybody names its units and moves them between groups; elsewhere that takes a right */
  openNames?: true
}

export const kinds: Readonly<Record<KindId, Kind>> = {
  zef: {
    codes: ['129'],
    flag: 'isHaveFluorinePermission',
    home: 'pages/zef/index',
    tabs: [1, 2, 14],
    energyHome: { home: 'pages/zef-nh/index', tabs: [0, 2, 14] },
  },
  heatPump: {
    codes: ['203', '135'],
    flag: 'isHaveHeatPumpPermission',
    home: 'pages/heatPump/index',
    tabs: [5, 6],
    heatPumps: true,
    openNames: true,
  },
  water: { codes: ['201'], flag: 'isHaveWaterPermission', home: 'pages/water/index', tabs: [3, 4] },
  'air-compressor': {
    codes: ['299'],
    flag: 'isHaveAirComressorPermission', // spelled so by the cloud
    home: 'pages/air-compressor/index',
    tabs: [7, 8],
  },
  zir: { codes: [], flag: 'isHaveZIRPermission', home: 'pages/zef/index', tabs: [1, 9], heatPumps: true },
  lift: { codes: ['100'], flag: 'isHaveLiftPermission', home: 'pages/lift/index', tabs: [10, 11] },
  fengjipanguan: {
    codes: ['fengjipanguan'],
    flag: 'isHaveFCUPermission',
    home: 'pages/fcu/home/index',
    tabs: [12, 13],
  },
}

export const kindIds = Object.keys(kinds) as KindId[]
/** The kind of a project type. An integrated project has none of its own: several kinds may look after it. */
export const kindOfType = (type?: string | number) =>
  kindIds.find((id) => (kinds[id].codes as readonly string[]).includes(String(type)))

type TabLook = 'home' | 'device' | 'faultTab' | 'energy' | 'user'

/** The sixteen items of the tab bar. The last one is always there; a kind shows some of the others. */
export const tabItems: readonly { page: Route; look: TabLook; text: TextKey }[] = [
  { page: 'pages/zef-nh/index', look: 'home', text: 'pages.json.home' },
  { page: 'pages/zef/index', look: 'home', text: 'pages.json.home' },
  { page: 'pages/zef-device/index', look: 'device', text: 'pages.json.device' },
  { page: 'pages/water/index', look: 'home', text: 'pages.json.home' },
  { page: 'pages/water-fault/index', look: 'faultTab', text: 'page.device.edit.fault' },
  { page: 'pages/heatPump/index', look: 'home', text: 'pages.json.home' },
  { page: 'pages/heatPump-device/index', look: 'device', text: 'pages.json.device' },
  { page: 'pages/air-compressor/index', look: 'home', text: 'pages.json.home' },
  { page: 'pages/fault/index', look: 'faultTab', text: 'page.device.edit.fault' },
  { page: 'pages/zir-device/index', look: 'device', text: 'pages.json.device' },
  { page: 'pages/lift/index', look: 'home', text: 'pages.json.home' },
  { page: 'pages/lift/device', look: 'device', text: 'pages.json.device' },
  { page: 'pages/fcu/home/index', look: 'home', text: 'pages.json.home' },
  { page: 'pages/fcu/device/index', look: 'device', text: 'pages.json.device' },
  { page: 'pages/zef-energy-main/index', look: 'energy', text: 'page.water.healthChart.energyCount' },
  { page: 'pages/user/index', look: 'user', text: 'pages.json.mine' },
]

export const isTab = (route: Route) => tabItems.some((item) => item.page === route)
