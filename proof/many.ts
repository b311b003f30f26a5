/** failures after which it ends */
const MOST = 20

/**
 * Runs `live` with as many seeds as `SEQUENCES` says, from 1 or from `FROM` on, or only with `SEED`. Prints all
 * failures in short, and fails with the whole story of the first.
 */
export async function many<T>(usual: number, live: (seed: number) => Promise<T>): Promise<T[]> {
  const { SEQUENCES = usual, FROM = 1, SEED } = process.env
  if (SEED) return [await live(Number(SEED))]
  const fine: T[] = []
  const wrong: Error[] = []
  for (let i = 0; i < Number(SEQUENCES) && wrong.length < MOST; i++)
    try {
      fine.push(await live(Number(FROM) + i))
    } catch (error) {
      const one = error as Error
      // what nobody has judged, but has broken
      if (!one.message.includes('SEED=')) one.message += `\n\nSEED=${Number(FROM) + i} does it again`
      wrong.push(one)
    }
  if (wrong.length > 1)
    console.log(wrong.map(({ message }) => message.split(', for ')[0]!.replaceAll('\n', ' ')).join('\n'))
  if (wrong[0]) throw wrong[0]
  return fine
}
