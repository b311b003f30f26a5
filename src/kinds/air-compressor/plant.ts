/*
 * Tells the common plant pages what is particular to air compressors: which machines to ask for,
 * which pages to open, how to show a figure and which features exist. The one filter serves the
 * list of machines here and, through `plant`, other queries such as the statistic of the home
 * page.
 */
import { api } from '@/api/client'
import { isDomestic } from '@/config/build'
import { textsOf, titleOf } from '@/features/plant/params'
import type { Figure, Plant } from '@/features/plant/plant'

const filter = { sysTypes: ['airCompressor'], deviceTypes: ['airCompressor'] }
const LOOKS: Record<string, Figure['look']> = { 1: 'runs', 4: 'bad', 6: 'rests' }
const FAULT = ['2', '故障']

/** Air compressors: each stands alone, and none is commanded from here. */
export const plant: Plant = {
  kind: 'air-compressor',
  filter,
  badge: 7,
  pages: {
    home: 'pages/air-compressor/index',
    faults: 'pages/fault/index',
    machine: 'pages/air-compressor/device-detail/index',
    fault: 'pages/air-compressor/fault-detail/index',
    warning: 'pages/air-compressor/warning-detail/index',
    diagnosis: 'pages/air-compressor/fault-diagnosis/index',
    reports: 'pages/air-compressor/healthReport/index',
    report: 'pages/air-compressor/healthReport/reportPage',
    params: 'pages/air-compressor/select-params/index',
    sort: 'pages/air-compressor/device-sort/index',
  },
  async machines(projectId) {
    const { data } = await api.getAllDeviceById({ projectId, ...filter })
    // Each machine becomes a group of one: m1, m2 turn into [m1], [m2]. An answer without data
    // stays undefined and does not become an empty list.
    return { data: data?.map((machine) => [machine]) }
  },
  // A parameter without a name shows '-'. The point `running_status` with the value 6 gets the
  // look 'rests'; a value missing from LOOKS gets none.
  figures: (params) =>
    params.map((param) => ({
      caption: titleOf(textsOf(param)),
      value: param.name ? `${param.name}${param.unit ?? ''}` : '-',
      look: FAULT.includes(param.name) ? 'bad' : param.pointKey === 'running_status' ? LOOKS[param.value] : undefined,
    })),
  curves: ['#1962ff', '#42e1f0', '#a9f04f', '#1fa4ff', '#98ac7d', '#4b566c'],
  diagnoses: () => false,
  warns: true,
  warningTab: false,
  advises: true,
  repairs: isDomestic,
}
