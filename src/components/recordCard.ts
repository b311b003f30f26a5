import type { TextKey } from '@/locale'

/** The state of a record. */
export interface Standing {
  /** stands before the text, parted from it */
  readonly first?: TextKey
  readonly text: TextKey
  readonly look: 'wait' | 'ok' | 'rest' | 'bad'
  readonly glyph: string
}
/** A line about it. */
export interface Fact {
  readonly label: string
  readonly value: string
  /** makes a question mark that explains the value */
  readonly help?: () => unknown
}
