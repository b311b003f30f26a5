import type { TextKey } from '@/locale'
import { stored } from '@/shell/storage'
import type { ProjectKind } from './projects'

/** How the list shows the projects of a kind. */
export interface ProjectListKind extends ProjectKind {
  title?: TextKey
  /** a faulty unit is worth a warning */
  warns?: boolean
  /** the states counted, in this order; `text` is what the dictionary has the word under */
  states: readonly { code: string; text: string; colour: string; glyph: string }[]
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

const HELD: Record<string, TextKey> = {
  129: 'page.zir.fault.system1',
  fjjngz: 'page.zir.fault.system1',
  203: 'page.zir.heatpump',
  135: 'page.zir.heatpump',
  201: 'page.user.waterDevice',
  299: 'page.user.airCompressorDevice',
  fengjipanguan: 'pages.user.index.风机盘管',
}

/** The texts of what an integrated project holds; two types of one kind make one text. */
export const heldTexts = (types: readonly (string | number)[] = []): TextKey[] => [
  ...new Set(types.flatMap((type) => HELD[type] ?? [])),
]
