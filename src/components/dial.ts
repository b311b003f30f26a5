import { rounded } from '@/utils/figures'

/** The geometry of the temperature dial: a scale of 270 degrees, open at the bottom, on a square of 200. */
export interface DialRange {
  readonly min: number
  readonly max: number
  /** moves in half degrees instead of whole ones */
  readonly half?: boolean
}
export interface Point {
  readonly x: number
  readonly y: number
}

export const SIZE = 200
export const CENTRE = SIZE / 2
/** where the coloured arc runs, and the knob on it */
export const ARC = 80

const START = 135 // lower left; angles grow clockwise from three o'clock
const SWEEP = 270

export const shareOf = (value: number, { min, max }: DialRange) =>
  max > min ? Math.min(1, Math.max(0, (value - min) / (max - min))) : 0

/** The point of a value on a circle around the centre. */
export function pointOf(value: number, range: DialRange, radius = ARC): Point {
  const angle = ((START + SWEEP * shareOf(value, range)) * Math.PI) / 180
  return { x: CENTRE + radius * Math.cos(angle), y: CENTRE + radius * Math.sin(angle) }
}

/** A point in a path. */
export const drawn = ({ x, y }: Point) => `${rounded(x, 2)} ${rounded(y, 2)}`

/** The arc from one value to another as an SVG path. */
export function arc(from: number, to: number, range: DialRange, radius = ARC): string {
  const a = pointOf(from, range, radius)
  const b = pointOf(to, range, radius)
  const long = SWEEP * (shareOf(to, range) - shareOf(from, range)) > 180 ? 1 : 0
  return `M${drawn(a)}A${radius} ${radius} 0 ${long} 1 ${drawn(b)}`
}

/** The value under a finger; undefined exactly over the centre, where there is no angle. */
export function valueAt({ x, y }: Point, { min, max, half }: DialRange): number | undefined {
  const right = x - CENTRE
  const down = y - CENTRE
  if (!right && !down) return undefined
  // from six o'clock, the middle of the gap: its left half belongs to the minimum, its right half to the maximum
  const turned = ((Math.atan2(down, right) * 180) / Math.PI + 270) % 360
  const six = turned === 0 ? 360 : turned
  const raw = min + ((six + 90 - START) / SWEEP) * (max - min)
  const value = rounded(raw, 6) // an angle is never exact: 23.0000001 is 23
  const floor = Math.floor(value)
  const stepped = half && value >= floor + 0.25 && value <= floor + 0.75 ? floor + 0.5 : Math.ceil(value)
  return Math.min(max, Math.max(min, stepped))
}

/** One step up or down; a step that would leave the range is not made. */
export function stepped(value: number, direction: 1 | -1, { min, max, half }: DialRange): number {
  const next = value + direction * (half ? 0.5 : 1)
  return next > max || next < min ? value : next
}
