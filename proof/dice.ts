/** Dice that fall the same way again for the same seed. */
export function diceOf(seed: number) {
  let state = Math.imul(seed, 0x9e3779b1)
  const roll = () => {
    state = (state + 0x6d2b79f5) | 0
    let x = Math.imul(state ^ (state >>> 15), 1 | state)
    x = (x + Math.imul(x ^ (x >>> 7), 61 | x)) ^ x
    return ((x ^ (x >>> 14)) >>> 0) / 4294967296
  }
  return {
    below: (sides: number) => Math.floor(roll() * sides),
    of: <T>(list: readonly T[]): T => list[Math.floor(roll() * list.length)]!,
    happens: (share: number) => roll() < share,
    /** one of these, the heavy ones more often */
    weighed<T extends { weight: number }>(list: readonly T[]): T | undefined {
      let at = roll() * list.reduce((sum, { weight }) => sum + weight, 0)
      return list.find(({ weight }) => (at -= weight) < 0)
    },
  }
}
export type Dice = ReturnType<typeof diceOf>
