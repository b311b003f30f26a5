import { chance, dayText } from './core/clock'

const HOUR = 3_600_000

/** The weather of a day: whoever asks is told the same. */
export function weatherOf(time: number) {
  const low = Math.round(2 + chance(dayText(time, 0), 'low') * 12)
  return { low, high: low + 7 }
}

/** How warm it is outside at a moment: coldest at four in the morning, warmest at four in the afternoon. */
export function outside(time: number, zone: number): number {
  const sinceFour = (time / HOUR + zone + 20) % 24
  const noon = time + (8 - sinceFour) * HOUR
  const { low, high } = weatherOf(noon)
  const [from, to] = sinceFour < 12 ? [low, high] : [high, weatherOf(noon + 24 * HOUR).low]
  return from + ((to - from) / 2) * (1 - Math.cos(((sinceFour % 12) / 12) * Math.PI))
}
