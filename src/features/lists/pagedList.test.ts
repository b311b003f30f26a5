/*
 * Runs `usePagedList` against a small cloud in memory, whose answers can be held back, fail, come
 * empty or lose a row. The tests compare the rows on show with the ids that the cloud still has,
 * and the recorded questions with the pages that should have been asked for. Most of them start a
 * list with `load`, go on with `next` or `refresh`, and change the cloud's `state` in between.
 */
import { createApp, ref } from 'vue'
import { expect, it, vi } from 'vitest'
import type { Envelope, Paging } from '@/api/calls'
import { CallError } from '@/api/client'
import { newHooks, pageKey } from '@/shell/page'
import { usePagedList } from './pagedList'

type Row = { id: number; name?: string }
type Ask = Paging & { name?: string }

/** A stand-in for the cloud with `count` rows. `state` makes its answers wait, fail or come empty. */
function cloud(count: number) {
  // Every question is recorded before its outcome is known, so failed and empty ones count as
  // well.
  const asked: Ask[] = []
  // One entry for each held answer, in the order of asking; calling it lets that answer go.
  const waiting: (() => void)[] = []
  // No row has the id -1, so at first none is gone. `size` is how many rows a page holds, whatever
  // the question says.
  const state = { fails: false, held: false, empty: false, gone: -1, size: 10 }
  const call = vi.fn(async (ask: Ask): Promise<Envelope<Row[]>> => {
    asked.push(ask)
    // `fails` and `size` are taken when the question arrives, but `empty` and `gone` are read
    // after the wait, so a held answer shows the rows as they are when it is released.
    const { fails, size } = state
    const page = ask.pageIndex!
    if (state.held) await new Promise<void>((done) => waiting.push(done))
    if (fails) throw new CallError('no answer')
    if (state.empty) return {}
    const all = [...Array(count).keys()].filter((id) => id !== state.gone).map((id) => ({ id, name: ask.name }))
    // Pages are cut from the rows that are left: when one goes, each row after it moves up a
    // place, and the first of a page may slip to the page before.
    const data = all.slice((page - 1) * size, page * size)
    return { success: true, data, totalCount: all.length, totalPages: Math.ceil(all.length / size) }
  })
  return { call, asked, waiting, state }
}
const pages = (asked: Ask[]) => asked.map((ask) => ask.pageIndex)

it('adds pages until there are no more', async () => {
  const { call, asked } = cloud(25)
  const list = usePagedList(call)
  await list.next() // does nothing before the first `load`
  await list.load({ name: 'a' })
  expect([list.rows.value.length, list.state.value, list.total.value]).toEqual([10, 'more', 25])
  await list.next()
  await list.next()
  // The 25 rows fill pages of 10, 10 and 5, so this third call must not reach the cloud; only
  // pages 1 to 3 are recorded.
  await list.next()
  expect([list.rows.value.length, list.state.value]).toEqual([25, 'noMore'])
  expect(asked.map((ask) => [ask.pageIndex, ask.name])).toEqual([1, 2, 3].map((page) => [page, 'a']))
})

it('shows what another query has found from its beginning, and keeps the place otherwise', async () => {
  const { call } = cloud(25)
  const scrollTo = vi.fn()
  const scroller = ref({ scrollTo } as unknown as HTMLElement)
  const page = {
    route: '',
    query: {},
    shown: ref(true),
    onTop: ref(true),
    scroller,
    hooks: newHooks(),
    close: () => undefined,
  }
  // `runWithContext` lets `inject` find the page without a mounted component.
  const list = createApp({})
    .provide(pageKey, page)
    .runWithContext(() => usePagedList(call))
  await list.load({ name: 'a' })
  await list.next()
  await list.load({ name: 'a' })
  await list.refresh()
  expect(scrollTo).not.toHaveBeenCalled()
  await list.load({ name: 'b' })
  expect(scrollTo).toHaveBeenCalledWith({ top: 0 })
})

it('asks for its rows anew without losing any, and goes on after them', async () => {
  const { call, state } = cloud(45)
  const list = usePagedList(call)
  await list.load({})
  await list.next()
  await list.next()
  const before = list.rows.value
  await list.refresh()
  // `toBe` compares the arrays themselves: equal rows in a new array would not pass.
  expect(list.rows.value, 'nothing is drawn anew for the same rows').toBe(before)
  state.gone = 3
  await list.refresh()
  expect([list.rows.value.length, list.state.value, list.total.value]).toEqual([30, 'more', 44])
  // Row 3 is gone, so the 30 rows on show end with id 30, and the fourth page brings 31 to 40.
  await list.next()
  expect(list.rows.value.map(({ id }) => id)).toEqual([...Array(41).keys()].filter((id) => id !== 3))
})

it('drops the late answer of an older query', async () => {
  const { call, waiting, state } = cloud(5)
  const list = usePagedList(call)
  state.held = true
  const old = list.load({ name: 'old' })
  const late = list.load({ name: 'new' })
  // The second question is answered first, so the old answer arrives when the new rows are already
  // there.
  waiting[1]!()
  await late
  waiting[0]!()
  await old
  expect(list.rows.value[0]!.name).toBe('new')
  expect(list.state.value).toBe('noMore')
})

it('does not bring back what a row was before it was replaced', async () => {
  const { call, waiting, state } = cloud(3)
  const list = usePagedList(call)
  await list.load({ name: 'on' })
  state.held = true
  const late = list.refresh(true)
  // The refresh was asked before this, and its answer still calls row 1 "on"; the replacement has
  // to outlast it.
  list.replace({ id: 1, name: 'off' })
  waiting.forEach((answer) => answer())
  await late
  expect(list.rows.value.map(({ name }) => name)).toEqual(['on', 'off', 'on'])
  state.held = false
  await list.refresh()
  expect(list.rows.value[1]!.name).toBe('on') // this answer is newer
})

it('asks for a failed page again', async () => {
  const { call, asked, state } = cloud(25)
  const list = usePagedList(call)
  await list.load({})
  state.fails = true
  await list.next()
  expect([list.rows.value.length, list.state.value, list.failed.value]).toEqual([10, 'more', true])
  state.fails = false
  await list.next()
  expect([list.rows.value.length, list.failed.value]).toEqual([20, false])
  // The failed page did not move the list on, so page 2 is asked for twice and page 3 not at all.
  expect(pages(asked)).toEqual([1, 2, 2])
})

it('shows no rows of the query before when the new one fails, and keeps them when the same one does', async () => {
  const { call, state } = cloud(5)
  const list = usePagedList(call)
  await list.load({ name: 'a' })
  state.fails = true
  // Without an argument this counts as the same query, so its failure leaves the five rows in
  // place.
  await list.load()
  expect(list.rows.value).toHaveLength(5)
  await list.load({ name: 'b' })
  expect(list.rows.value).toHaveLength(0)
})

it('takes the empty answer for an overtaken one', async () => {
  const { call, asked, state } = cloud(25)
  const list = usePagedList(call)
  await list.load({})
  // The answer is now a bare object without rows or totals; it must neither end the list nor count
  // as page 2.
  state.empty = true
  await list.next()
  expect([list.rows.value.length, list.state.value]).toEqual([10, 'more'])
  state.empty = false
  await list.next()
  expect(pages(asked)).toEqual([1, 2, 2])
})

it.each(['their number', 'the number of rows', 'nothing'])(
  'finds the end of a list whose cloud tells %s',
  async (told) => {
    const { call, state } = cloud(16)
    const telling = async (ask: Ask) => {
      const { totalCount, totalPages, ...answer } = await call(ask)
      // Both totals were taken out above and at most one is put back. With neither, the list can
      // tell its end only from the rows it gets.
      return { ...answer, ...(told === 'their number' ? { totalPages } : told === 'nothing' ? {} : { totalCount }) }
    }
    const list = usePagedList(telling)
    await list.load({})
    await list.next()
    await list.refresh()
    expect(list.rows.value).toHaveLength(16)
    state.gone = 3
    // Of 16 rows 15 are left, and the list still has to reach "noMore", or the loop below would
    // not end.
    list.remove(3)
    while (list.state.value === 'more') await list.next()
    expect(list.rows.value.map(({ id }) => id)).toEqual([...Array(16).keys()].filter((id) => id !== 3))
  },
)

it('is not cut short by a quiet look at it, nor by a cloud that gives fewer rows than it is asked for', async () => {
  const { call, waiting, state } = cloud(25)
  const list = usePagedList(call)
  // Each page brings four rows at most, so a page that is not full by the list's own measure is no
  // sign of the end.
  state.size = 4
  await list.load({})
  state.held = true
  const page = list.next()
  const look = list.refresh(true)
  state.held = false
  // Page 2 and the quiet look are under way together; both answers must count, which makes 4 + 4 =
  // 8 rows.
  waiting.forEach((answer) => answer())
  await Promise.all([page, look])
  expect([list.rows.value.length, list.state.value]).toEqual([8, 'more'])
  while (list.state.value === 'more') await list.next()
  expect(list.rows.value).toHaveLength(25)
})

it('shows what a quiet look has found, also to somebody who loads more meanwhile', async () => {
  const { call, waiting, state } = cloud(25)
  const list = usePagedList(call)
  await list.load({})
  state.held = true
  const look = list.refresh(true)
  state.held = false
  // The look is still held, so its answer will already lack row 3, though it was asked for
  // earlier.
  state.gone = 3
  await list.next()
  waiting.forEach((answer) => answer())
  await look
  expect(list.rows.value.map(({ id }) => id)).not.toContain(3)
})

it('misses no row after one was removed, and shows none twice', async () => {
  const { call, state } = cloud(25)
  const list = usePagedList(call)
  await list.load({})
  await list.next()
  state.gone = 3
  // Rows 0 to 19 were on show. With row 3 gone, row 20 moves up to the end of page 2, so going
  // straight on to page 3 would miss it, while asking for page 2 again brings 11 to 19 a second
  // time.
  list.remove(3)
  list.replace({ id: 4, name: 'renamed' })
  // Row 4 has moved up to index 3, and the total falls from 25 to 24 without asking the cloud.
  expect([list.total.value, list.rows.value[3]!.name]).toEqual([24, 'renamed'])
  while (list.state.value === 'more') await list.next()
  expect(list.rows.value.map((row) => row.id)).toEqual([...Array(25).keys()].filter((id) => id !== 3))
})
