import type { TextKey } from '@/locale'

/** How a record stands. */
export interface Standing {
  readonly text: TextKey
  readonly look: 'wait' | 'ok' | 'rest' | 'bad'
  readonly glyph: string
}
/** What there is to know of it. */
export interface Fact {
  readonly label: string
  readonly value: string
  /** tells more about the value */
  readonly help?: () => unknown
}
