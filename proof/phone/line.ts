import type { EndpointName } from '@/api/endpoints'
import { chance } from '../../cloud/core/clock'
import { diceOf } from '../dice'
import type { Line } from './phone'

/** A line that is slow at times, and loses some questions and answers. */
export function badLine(seed: number, commands: readonly EndpointName[], often = 0.01) {
  const asks = new Map<string, number>()
  const line = {
    /** something has got lost */
    lost: false,
    does(name: EndpointName): ReturnType<Line['does']> {
      // each call has dice of its own: one that is left out, as its answer is still in memory, must not change what
      // happens to others
      const turn = (asks.get(name) ?? 0) + 1
      asks.set(name, turn)
      const own = diceOf(chance(seed, name, turn) * 2 ** 32)
      const slow = () => own.below(own.happens(0.05) ? 3000 : 300)
      const fails = own.happens(commands.includes(name) ? 0.05 : often)
      line.lost ||= fails
      return { there: slow(), back: slow(), trouble: fails ? own.of(['there', 'back', 'refused']) : undefined }
    },
  }
  return line
}
