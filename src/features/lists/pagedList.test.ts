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
  const asked: Ask[] = []
  const waiting: (() => void)[] = []
  const state = { fails: false, held: false, empty: false, gone: -1 }
  const call = vi.fn(async (ask: Ask): Promise<Envelope<Row[]>> => {
    asked.push(ask)
    const [size, page] = [ask.pageSize ?? 7, ask.pageIndex!]
    const fails = state.fails
    if (state.held) await new Promise<void>((done) => waiting.push(done))
    if (fails) throw new CallError('no answer')
    if (state.empty) return {}
    const all = [...Array(count).keys()].filter((id) => id !== state.gone).map((id) => ({ id, name: ask.name }))
    return { success: true, data: all.slice((page - 1) * size, page * size), totalCount: all.length }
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
  expect(list.rows.value, 'nothing is drawn anew for the same rows').toBe(before)
  state.gone = 3
  await list.refresh()
  expect([list.rows.value.length, list.state.value, list.total.value]).toEqual([30, 'more', 44])
  await list.next()
  expect(list.rows.value.map(({ id }) => id)).toEqual([...Array(41).keys()].filter((id) => id !== 3))
})

it('drops the late answer of an older query', async () => {
  const { call, waiting, state } = cloud(5)
  const list = usePagedList(call)
  state.held = true
  const old = list.load({ name: 'old' })
  const late = list.load({ name: 'new' })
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
  expect(pages(asked)).toEqual([1, 2, 2])
})

it('shows no rows of the query before when the new one fails, and keeps them when the same one does', async () => {
  const { call, state } = cloud(5)
  const list = usePagedList(call)
  await list.load({ name: 'a' })
  state.fails = true
  await list.load()
  expect(list.rows.value).toHaveLength(5)
  await list.load({ name: 'b' })
  expect(list.rows.value).toHaveLength(0)
})

it('takes the empty answer for an overtaken one', async () => {
  const { call, asked, state } = cloud(25)
  const list = usePagedList(call)
  await list.load({})
  state.empty = true
  await list.next()
  expect([list.rows.value.length, list.state.value]).toEqual([10, 'more'])
  state.empty = false
  await list.next()
  expect(pages(asked)).toEqual([1, 2, 2])
})

it('grows one page where pages cannot be turned', async () => {
  const { call, asked } = cloud(25)
  const list = usePagedList(call, { grow: true })
  await list.load({})
  await list.next()
  expect(list.rows.value).toHaveLength(20)
  expect(asked[1]).toMatchObject({ pageIndex: 1, pageSize: 20 })
})

it.each(['with', 'without'])('reads pages of the size that the cloud chooses, %s their number', async (told) => {
  const { call, asked, state } = cloud(16)
  const sized = async (ask: Ask) => ({
    ...(await call(ask)),
    totalCount: undefined,
    ...(told === 'with' && { totalPages: 3 }),
  })
  const list = usePagedList(sized, { size: null })
  await list.load({})
  await list.next()
  await list.refresh()
  expect([list.rows.value.length, list.state.value]).toEqual([14, 'more'])
  state.gone = 3
  list.remove(3)
  while (list.state.value === 'more') await list.next()
  expect(list.rows.value.map(({ id }) => id)).toEqual([...Array(16).keys()].filter((id) => id !== 3))
  expect(asked.every((ask) => !('pageSize' in ask))).toBe(true)
})

it('misses no row after one was removed, and shows none twice', async () => {
  const { call, state } = cloud(25)
  const list = usePagedList(call)
  await list.load({})
  await list.next()
  state.gone = 3
  list.remove(3)
  list.replace({ id: 4, name: 'renamed' })
  expect([list.total.value, list.rows.value[3]!.name]).toEqual([24, 'renamed'])
  while (list.state.value === 'more') await list.next()
  expect(list.rows.value.map((row) => row.id)).toEqual([...Array(25).keys()].filter((id) => id !== 3))
})
