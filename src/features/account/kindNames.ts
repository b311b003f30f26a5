import type { KindId } from '@/config/kinds'
import type { TextKey } from '@/locale'

/** What users call the kinds of equipment, in the order in which they are offered. */
export const kindNames: Readonly<Record<KindId, TextKey>> = {
  zir: 'page.user.zir',
  zef: 'page.user.zefDevice',
  water: 'page.user.waterDevice',
  heatPump: 'page.heatPump.name',
  'air-compressor': 'page.user.airCompressorDevice',
  lift: 'page.user.lift',
  fengjipanguan: 'pages.user.index.风机盘管',
}
