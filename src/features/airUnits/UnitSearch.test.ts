import { flushPromises, mount } from '@vue/test-utils'
import { ref } from 'vue'
import { beforeAll, expect, it } from 'vitest'
import { groupsChanged } from '@/features/groups/changes'
import { allTexts } from '@/locale'
import { newHooks, pageKey } from '@/shell/page'
import { session } from '@/store/session'
import { emptyFilter, type AirUnits, type Filter } from './airUnits'
import UnitSearch from './UnitSearch.vue'

beforeAll(allTexts)

const group = (id: number, deviceTotal: number, children = [] as object[]) => ({
  ...{ id, deviceTotal, children, name: `G${id}`, level: 1 },
})
const tree = [group(-1, 2), group(10, 5, [group(11, 2), group(12, 3)])]

async function open(filter: Filter, tab: number) {
  session.setProject({ id: '1' } as never)
  const kind = {
    pages: {},
    sums: true,
    locks: [],
    types: [],
    tree: async () => ({ data: tree }),
    systems: async () => [{ value: 's1', name: 'S1' }],
  } as unknown as AirUnits
  const page = { route: '', query: {}, shown: ref(true), onTop: ref(true), scroller: ref(), hooks: newHooks() }
  const search = mount(UnitSearch, {
    props: { kind, filter },
    global: { provide: { [pageKey as symbol]: page }, stubs: { TickTree: true } },
  })
  const unfold = search.find('.tools [aria-expanded]')
  if (unfold.exists()) await unfold.trigger('click') // a filter that is set has unfolded them already
  await search.findAll('.filters button')[tab]!.trigger('click')
  await flushPromises()
  const [reset, ok] = search.findAll('.drop-foot button')
  return { search, reset: reset!, ok: ok!, told: () => search.emitted<[Partial<Filter>]>('narrow')?.at(-1)?.[0] }
}

it('applies the ticked groups, and counts no unit twice', async () => {
  const { search, ok, told } = await open(emptyFilter, 0)
  await search.find('.drop .all').trigger('click')
  expect(ok.text()).toContain('(7 Devices)')
  await ok.trigger('click')
  expect(told()).toEqual({
    groups: [
      { name: 'G-1', ids: [-1] },
      { name: 'G10', ids: [10, 11, 12] },
    ],
  })
})

it('empties only what the open panel shows', async () => {
  const { reset, told } = await open(
    { ...emptyFilter, status: '1', runMode: ['cool'], systems: [{ name: 'S1', ids: ['s1'] }], name: 'x' },
    1,
  )
  await reset.trigger('click')
  expect(told()).toEqual({ status: '', runMode: [], locks: [], typeName: '' })
})

it('keeps a choice that was not applied until the list is narrowed otherwise', async () => {
  const { search, told } = await open(emptyFilter, 2)
  const systems = () => search.findAll('.filters button')[2]!.trigger('click')
  const ticked = () => search.find('.drop .row').attributes('aria-checked')
  await search.find('.drop .row').trigger('click')
  await systems()
  await systems()
  expect([ticked(), told()]).toEqual(['true', undefined])
  await search.setProps({ filter: { ...emptyFilter, status: '1' } })
  expect(ticked()).toBe('false')
})

it('lets go of groups when one was deleted, and asks again when units were moved', async () => {
  const { told } = await open({ ...emptyFilter, groups: [{ name: 'G11', ids: [11] }] }, 0)
  groupsChanged.emit({ deleted: false })
  expect(told()).toEqual({ groups: [{ name: 'G11', ids: [11] }] })
  groupsChanged.emit({ deleted: true })
  expect(told()).toEqual({ groups: [] })
})
