/** A chart of one day: each schedule is a column that begins at the hour of its first command. */

/** heights in rpx */
export const HOUR = 88
export const LINE = 44

export interface DayLine {
  /** HH:mm */
  time: string
  text: string
  /** what its text takes: one line or two */
  lines: 1 | 2
  /** this command is switched off, not the whole schedule */
  off?: boolean
}

export interface DayColumn {
  top: number
  /** the height of the box around its lines */
  height: number
  lines: readonly (DayLine & { offset: number })[]
}

const GAP = 4

/**
 * The first line stands under the head of its column, which is an hour high; the others stand at their own hours, or
 * right under the line before them if that leaves no room.
 */
export function columnOf(given: readonly DayLine[]): DayColumn {
  const sorted = [...given].sort((a, b) => a.time.localeCompare(b.time))
  const placeOf = ({ time }: DayLine) => {
    const [hour = 0, minute = 0] = time.split(':').map(Number)
    return Math.round((hour + minute / 60) * HOUR)
  }
  const top = sorted[0] ? placeOf(sorted[0]) : 0
  let free = 0
  const lines = sorted.map((line) => {
    const at = Math.max(placeOf(line) - HOUR - top, free)
    free = at + line.lines * LINE
    return { ...line, offset: at + GAP }
  })
  return { top, height: free + 2 * GAP, lines }
}
