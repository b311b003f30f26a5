/*
 * Reads made-up lists of 250 numbers through `allRows` and compares the rows with the source. The
 * fake cloud counts its calls, so a list can change in the middle of a reading, and it notes how
 * many calls overlap. Variants hide the length of the list or refuse long pages.
 */
import { expect, it } from 'vitest'
import type { Paging } from './calls'
import { CallError, type CallOptions } from './client'
import { allRows } from './pages'

/** A list of `count` numbers in pages of ten; with the third call, `change` happens to it. */
function list(count: number, change?: (rows: number[]) => void, told = true) {
  const rows = [...Array(count).keys()]
  let [calls, busy, most] = [0, 0, 0]
  const call = async ({ pageIndex = 1 }: Paging) => {
    if (++calls === 3) change?.(rows)
    most = Math.max(most, ++busy)
    const answer = { data: rows.slice(pageIndex * 10 - 10, pageIndex * 10), totalCount: rows.length }
    // Page 2 takes 4 ms and page 3 none, so rows put down in order of arrival would be mixed up.
    await new Promise((done) => setTimeout(done, (pageIndex % 3) * 2)) // they overtake each other
    busy--
    return {
      success: true,
      ...answer,
      ...(told ? { totalPages: Math.ceil(rows.length / 10) } : { totalCount: undefined }),
    }
  }
  return { call, rows, most: () => most }
}

it.each([true, false])(
  'reads a list to its end, in its order, whether or not its length is told (%s)',
  async (told) => {
    const { call, rows, most } = list(250, undefined, told)
    expect(await allRows(call, {})).toEqual(rows)
    expect(most() > 1).toBe(told) // several pages at once
  },
)

it('reads ordinary pages where the cloud refuses long ones, and does not say so', async () => {
  const { call, rows } = list(250)
  const strict = async (ask: Paging, options: CallOptions = {}) => {
    if (!options.whole) return call(ask)
    // With `passRefused` the refusal comes back as an answer without data, which makes `allRows`
    // ask again without `whole`.
    if (!options.passRefused) throw new CallError('refused', { success: false })
    return { success: false }
  }
  expect(await allRows(strict, {})).toEqual(rows)
})

it('misses no row when another one leaves the list while it is read', async () => {
  // The first row leaves before page 3 is cut, which then begins with 21: 20 is missed. The total
  // falls from 250 to 249, so the list is read again.
  const { call, rows } = list(250, (all) => all.shift())
  const read = await allRows(call, {})
  expect(read).toEqual(rows)
  expect(read).toHaveLength(249)
})
