import type { ProjectType } from '@/config/kinds'
import type { TextKey } from '@/locale'
import { stored } from '@/shell/storage'
import type { ProjectKind } from './projects'

/** How the list shows the projects of a kind. */
export interface ProjectListKind extends ProjectKind {
  title?: TextKey
  /** a project with a faulty unit is marked */
  warns?: boolean
  /** the states that are counted, in this order; `text` stands where the kind has another name than the cloud */
  states: readonly { code: string; text?: TextKey; colour: string; glyph: string }[]
}

const MOST = 10
const record = stored<string[]>('searchList')

/** The last searches, the newest first. */
export const searches = {
  get: () => record.get() ?? [],
  add(text: string) {
    if (text) record.set([text, ...searches.get().filter((one) => one !== text)].slice(0, MOST))
  },
  clear: () => record.remove(),
}

const HELD: Readonly<Record<ProjectType | 'fjjngz', TextKey>> = {
  100: 'page.user.lift',
  129: 'page.zir.fault.system1',
  fjjngz: 'page.zir.fault.system1',
  203: 'page.zir.heatpump',
  135: 'page.zir.heatpump',
  201: 'page.user.waterDevice',
  299: 'page.user.airCompressorDevice',
  fengjipanguan: 'pages.user.index.风机盘管',
}

/** Names the kinds of equipment in an integrated project. Several types can be of one kind, which is named once. */
export const heldTexts = (types: readonly (string | number)[] = []): TextKey[] => [
  ...new Set(types.flatMap((type) => (HELD as Record<string, TextKey>)[type] ?? [])),
]
