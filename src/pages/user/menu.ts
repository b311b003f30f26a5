import { isDomestic } from '@/config/build'
import type { KindId } from '@/config/kinds'
import type { Route } from '@/config/pages'
import type { Right } from '@/config/rights'
import type { TextKey } from '@/locale'

/** What decides which entries of the menu a user sees. */
export interface MenuFacts {
  can(right: Right): boolean
  /** manages the application or the tenant and is in a project */
  manages: boolean
  energyHome: boolean
  help: boolean
}

export interface MenuEntry {
  glyph: string
  page: Route
  /** its name; or only the kinds of equipment that have the entry, each with a name for it */
  text: TextKey | Partial<Record<KindId, TextKey>>
  when?(facts: MenuFacts): boolean
}

/** The entries above the card that switches the kind of equipment and the home. */
export const entriesAbove: readonly MenuEntry[] = [
  {
    glyph: 'ti-user-shield',
    page: 'pages/permission/index',
    text: { zef: 'page.user.permission', zir: 'page.user.permission', fengjipanguan: 'page.user.permission' },
    when: ({ can }) => can('managePeople'),
  },
  {
    glyph: 'ti-headset',
    page: 'pages/user/afterSaleHelper/index',
    text: { zef: 'page.user.afterService', water: 'page.user.afterService', zir: 'page.user.afterService2' },
    when: ({ manages }) => isDomestic && manages,
  },
  {
    glyph: 'ti-sitemap',
    page: 'pages/zef-topology/index',
    text: { zef: 'page.zef.device.topology', zir: 'page.zef.device.topology2' },
  },
  {
    glyph: 'ti-sitemap',
    page: 'pages/fcu/topology/index',
    text: { fengjipanguan: 'page.zef.device.topology' },
  },
]

export const entriesBelow: readonly MenuEntry[] = [
  { glyph: 'ti-tool', page: 'pages/lift/service/index', text: { lift: 'page.user.sevices' } },
  {
    glyph: 'ti-leaf',
    page: 'pages/zef-nh-setting/index',
    text: 'page.user.jienengceluepeizhi',
    when: ({ energyHome }) => isDomestic && energyHome,
  },
  {
    glyph: 'ti-help-circle',
    page: 'pages/help/index',
    text: { zef: 'page.user.helpCenter', zir: 'page.user.helpCenter' },
    when: ({ help }) => isDomestic && help,
  },
  {
    glyph: 'ti-antenna-bars-5',
    page: 'pages/water/flow-manage/index',
    text: { water: 'page.flowMange.checkTitle', 'air-compressor': 'page.flowMange.checkTitle' },
    when: () => isDomestic,
  },
  {
    glyph: 'ti-bell',
    page: 'pages/messageNotification/index',
    text: { water: 'page.message.notification', 'air-compressor': 'page.message.notification' },
    when: () => isDomestic,
  },
  {
    glyph: 'ti-bell',
    page: 'pages/heatpump-fault-notify/index',
    text: { heatPump: 'page.user.faultNotify', zir: 'page.user.faultNotify2' },
  },
  { glyph: 'ti-settings', page: 'pages/user/setting/index', text: 'page.user.setting' },
  { glyph: 'ti-notes', page: 'pages/water/running-log/index', text: { water: 'page.home.report' } },
]

/** The entries that a user sees, with their names for the current kind of equipment. */
export function shownEntries(entries: readonly MenuEntry[], kind: KindId | undefined, facts: MenuFacts) {
  return entries.flatMap(({ text, when, ...entry }) => {
    const name = typeof text === 'string' ? text : kind && text[kind]
    return name && (!when || when(facts)) ? [{ ...entry, text: name }] : []
  })
}
