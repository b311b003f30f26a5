/*
 * Describes chillers to the shared plant pages: their routes, how machines are fetched, what a
 * card shows and which features are on. machines supplies the cards grouped by system, stateOf
 * finds the state for a status code, and figures turns a machine's parameters into four captioned
 * values. Several features depend on isDomestic, and diagnoses also asks for a right of the
 * session.
 */
import { api } from '@/api/client'
import { isDomestic } from '@/config/build'
import { paramOf } from '@/features/plant/params'
import type { Figure, Plant } from '@/features/plant/plant'
import { t } from '@/locale'
import { session } from '@/store/session'
import { degrees } from '@/utils/figures'
import { projectKinds } from '../index'

/** the glyphs of the running states, by their codes */
const RUNNING: Record<string, string> = {
  1: 'icon-a-bianzu9',
  2: 'icon-a-bianzu5',
  3: 'icon-a-bianzu7',
  4: 'icon-a-bianzu4',
  5: 'icon-a-bianzu8',
  6: 'icon-a-bianzu10',
  7: 'icon-a-bianzu11',
  8: 'icon-xingzhuangjiehe',
}

/**
 * Codes without an entry get no look. Running state 1 shows icon-a-bianzu9 with the look "runs"; a
 * code such as 9, missing in both tables, shows the fallback icon-a-bianzu6 and no look.
 */
const LOOKS: Record<string, Figure['look']> = { 1: 'runs', 4: 'bad', 5: 'bad' }

/**
 * Exported again because the status board on the home page needs the same states that stateOf
 * searches.
 */
export const { states } = projectKinds.water

/** Chillers, some of which work together as a system of a master and its slaves. */
export const plant: Plant = {
  kind: 'water',
  filter: {},
  badge: 3,
  pages: {
    home: 'pages/water/index',
    faults: 'pages/water-fault/index',
    machine: 'pages/water/device-detail/index',
    control: 'pages/water/device-control/index',
    fault: 'pages/water/fault-detail/index',
    warning: 'pages/water/warning-detail/index',
    diagnosis: 'pages/water/fault-diagnosis/index',
    reports: 'pages/water/healthReport/index',
    report: 'pages/water/healthReport/reportPage',
    params: 'pages/water/select-params/index',
    sort: 'pages/water/device-sort/index',
  },
  // Gives one list per system and leaves out systems without machines: cards of [a, b], [] and
  // nothing become [[a, b]]. When the cloud sends no data at all, data stays undefined rather than
  // becoming an empty list.
  async machines(projectId) {
    const { data } = await api.getAllSysDevicesById({ projectId })
    return { data: data?.map(({ waterDeviceCardDTOS }) => waterDeviceCardDTOS ?? []).filter(({ length }) => length) }
  },
  // cards call "off" 3, the statistic 6
  stateOf: (status) => states.find(({ code }) => code === (status === '3' ? '6' : status)),
  // The four figures are there even when a parameter is missing or has an empty value; they then
  // show "-". The first three show the parameter's name, the last its value as degrees.
  figures(params): Figure[] {
    const runs = paramOf(params, 'running_status', 'curr_unit_status', '运行状态')
    const control = paramOf(params, 'control_mode', 'unit_control_mode', '控制模式')
    const mode = paramOf(params, 'running_mode', 'unit_running_mode', '运行模式')
    const target = paramOf(params, 'target_temp', 'target_temp_r', '目标温度')
    return [
      {
        caption: t('page.water.index.curr_unit_status'),
        value: (runs?.value && runs.name) || '-',
        glyph: RUNNING[runs?.value ?? ''] ?? 'icon-a-bianzu6',
        look: runs && LOOKS[runs.value],
        isState: true,
      },
      {
        caption: t('page.water.index.unit_control_mode'),
        value: (control?.value && control.name) || '-',
        glyph: 'icon-a-bianzu13',
      },
      {
        caption: t('page.water.index.unit_running_mode'),
        value: (mode?.value && mode.name) || '-',
        glyph: 'icon-a-xingzhuangjiehe2',
      },
      {
        caption: t('page.water.index.target_temp'),
        value: target?.value ? degrees(target.value) : '-',
        glyph: 'icon-a-xingzhuangjiehe3',
      },
    ]
  },
  curves: ['#2780fc', '#f36e28', '#12a150', '#a05be0', '#b08a00', '#77849d'],
  // the cloud diagnoses no machine overseas
  diagnoses: () => isDomestic && session.can('diagnoseChillers'),
  warns: isDomestic,
  warningTab: isDomestic,
  ring: true,
  advises: isDomestic,
  rates: true,
  repairs: true,
  repairsCleared: true,
}
