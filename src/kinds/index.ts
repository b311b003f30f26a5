import type { KindId } from '@/config/kinds'
import type { EventKind } from '@/features/faults/events'
import type { ProjectListKind } from '@/features/projects/projectList'
import type { RepairKind } from '@/features/repair/order'
import type { TextKey } from '@/locale'
import { session } from '@/store/session'

/** What pages that serve several kinds need to know of each. The rest of a kind is only loaded with its own pages. */

/** The row of the current kind. Indoor units are shown until somebody has chosen one. */
export const rowOf = <T>(rows: Partial<Record<KindId, T>>): T | undefined => rows[session.kind.value ?? 'zef']

/** The same where a kind needs a row: without one its machines would pass for others. */
export function currentOf<T>(rows: Partial<Record<KindId, T>>): T {
  const row = rowOf(rows)
  if (row === undefined) throw new Error(`This page has no row for the kind "${session.kind.value}"`)
  return row
}

const states = (...list: [code: string, colour: string, glyph: string, text?: TextKey][]): ProjectListKind['states'] =>
  list.map(([code, colour, glyph, text]) => ({ code, colour, glyph, text }))

/* the order is the same everywhere: what works first, then what does not */
const [GONE, RUNS, FAULT, OFF] = ['ti-ban', 'ti-circle-filled', 'ti-alert-triangle-filled', 'ti-circle']
const units = states(['1', '#1962FF', RUNS], ['3', '#8B94A7', OFF], ['2', '#FF8519', FAULT], ['0', '#FFBE1C', GONE])

export const projectKinds: Readonly<Record<KindId, ProjectListKind>> = {
  zef: { filter: '129,fjjngz', mode: '129', states: units },
  zir: { filter: 'zir', mode: 'zir', states: units },
  heatPump: {
    filter: '203,135',
    mode: '203',
    title: 'page.heatPump.changeProject',
    warns: true,
    states: states(
      ['1', '#5582FF', RUNS],
      ['3', '#E0F18D', OFF, 'pages.heatPump-device.filter.index.关机待机'],
      ['2', '#FFAF88', FAULT],
      ['0', '#B3B3B3', GONE],
    ),
  },
  water: {
    filter: '201,sjjngz',
    mode: '201',
    states: states(['1', '#5582FF', RUNS], ['6', '#B3B3B3', OFF], ['2', '#FF8C71', FAULT], ['0', '#F2D574', GONE]),
  },
  'air-compressor': {
    filter: '299',
    mode: '299',
    states: states(['1', '#5582FF', RUNS], ['6', '#E0F18D', OFF], ['2', '#FFAF88', FAULT], ['0', '#B3B3B3', GONE]),
  },
  lift: {
    filter: '100',
    mode: '100',
    states: states(
      ['1', '#1962FF', RUNS, 'page.lift.deviceStatus.normalTotal'],
      ['3', '#E0F18D', 'ti-tool', 'page.lift.deviceStatus.maintenanceTotal'],
      ['2', '#FFAF88', FAULT, 'page.lift.deviceStatus.faultTotal'],
      ['0', '#B3B3B3', GONE, 'page.lift.deviceStatus.offlineTotal'],
    ),
  },
  fengjipanguan: { filter: 'fengjipanguan', mode: 'fengjipanguan', states: units },
}

/** For the pages in `pages/zef-event`, which serve both of these kinds. */
export const sharedEvents = {
  zef: async () => (await import('./zef/faults')).events,
  zir: async () => (await import('./zir/faults')).events,
} satisfies Partial<Record<KindId, () => Promise<EventKind>>>

/** For the page `pages/repair/index`: its query names the kind whose machine is to be repaired. */
export const sharedRepairs: Readonly<Record<string, () => Promise<RepairKind>>> = {
  zef: async () => (await import('./zef/repair')).repair,
  water: async () => (await import('./water/repair')).repair,
  'air-compressor': async () => (await import('./water/repair')).repair,
}
