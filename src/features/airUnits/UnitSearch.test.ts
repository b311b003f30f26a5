/*
 * Drives the search bar over a made-up kind of units and reads what it asks its parent to narrow
 * the list by. `open` mounts it, opens one panel and returns the buttons along with `told`, the
 * latest request. The group tree is a shared variable that a test can replace before announcing a
 * change through `groupsChanged`.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { ref } from 'vue'
import { beforeAll, beforeEach, expect, it } from 'vitest'
import { groupsChanged } from '@/features/groups/changes'
import { allTexts } from '@/locale'
import { notices } from '@/shell/notices'
import { newHooks, pageKey } from '@/shell/page'
import { session } from '@/store/session'
import { emptyFilter, type AirUnits, type Filter } from './airUnits'
import UnitSearch from './UnitSearch.vue'

// The texts must be loaded before the button's "(7 Devices)" can be compared.
beforeAll(allTexts)

const group = (id: number, deviceTotal: number, children = [] as object[]) => ({
  ...{ id, deviceTotal, children, name: `G${id}`, level: 1 },
})
/**
 * The total of group 10 already contains those of its children: 2 + 3 = 5.
 */
const asBuilt = [group(-1, 2), group(10, 5, [group(11, 2), group(12, 3)])]
let tree = asBuilt
// The last test replaces the tree, so each test starts from the original one again.
beforeEach(() => void (tree = asBuilt))

/**
 * `tab` is the position of the filter button: 0 opens the groups, 1 the states and modes, 2 the
 * systems.
 */
async function open(filter: Filter, tab: number) {
  session.setProject({ id: '1' } as never)
  const kind = {
    pages: {},
    sums: true,
    locks: [],
    types: [],
    // Reads the variable at each call, so a tree that is swapped later is found by the next load.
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
  // The tree and the systems arrive through promises; their rows cannot be ticked before these
  // have settled.
  await flushPromises()
  const [reset, ok] = search.findAll('.drop-foot button')
  // Gives undefined as long as nothing was emitted, which the tests use to show that nothing has
  // been applied.
  return { search, reset: reset!, ok: ok!, told: () => search.emitted<[Partial<Filter>]>('narrow')?.at(-1)?.[0] }
}

it('applies the ticked groups, and counts no unit twice', async () => {
  const { search, ok, told } = await open(emptyFilter, 0)
  await search.find('.drop .all').trigger('click')
  // 2 + 5 = 7. Adding the children of group 10 as well would give 12.
  expect(ok.text()).toContain('(7 Devices)')
  await ok.trigger('click')
  expect(told()).toEqual({
    ...emptyFilter,
    groups: [
      { name: 'G-1', ids: [-1] },
      { name: 'G10', ids: [10, 11, 12] },
    ],
  })
})

it('empties only what the open panel shows', async () => {
  const systems = [{ name: 'S1', ids: ['s1'] }]
  const { reset, told } = await open({ ...emptyFilter, status: '1', runMode: ['cool'], systems, name: 'x' }, 1)
  await reset.trigger('click')
  // State and modes share the open panel and go together; the systems and the name stay.
  expect(told()).toEqual({ ...emptyFilter, systems, name: 'x' })
})

it('applies what was ticked in all panels, also if the list was narrowed otherwise meanwhile', async () => {
  const { search, told } = await open(emptyFilter, 2)
  const panel = (at: number) => search.findAll('.filters button')[at]!.trigger('click')
  await search.find('.drop .row').trigger('click')
  await panel(2)
  // Pressing the same filter button again emits nothing: the ticked system is still a draft.
  expect(told()).toBeUndefined()
  // The state comes from outside while the draft is pending, and must still be there in the result
  // below.
  await search.setProps({ filter: { ...emptyFilter, status: '1' } })
  await panel(0)
  await flushPromises()
  await search.find('.drop .all').trigger('click')
  await search.findAll('.drop-foot button')[1]!.trigger('click')
  expect(told()).toMatchObject({ status: '1', systems: [{ ids: ['s1'] }], groups: [{ ids: [-1] }, { name: 'G10' }] })
})

// With no group chosen a change must emit nothing. With groups chosen, they are matched to the new
// tree by id.
it('follows its groups when others change them, and lets go only of those that are gone', async () => {
  const groups = [
    { name: 'Ungrouped', ids: [-1] },
    { name: 'G10', ids: [10, 11, 12] },
    { name: 'G20', ids: [20] },
  ]
  const { told } = await open(emptyFilter, 1)
  groupsChanged.emit()
  await flushPromises()
  expect(told()).toBeUndefined()

  const other = await open({ ...emptyFilter, groups }, 1)
  // Group 10 gets another name, loses 12 and gains 13; group 20 is gone. Group 30 is new and must
  // not be picked by itself.
  tree = [{ ...group(10, 5, [group(11, 2), group(13, 0)]), name: 'Tower' }, group(30, 1)]
  groupsChanged.emit()
  await flushPromises()
  // Just `groups` is sent, without the other fields. "Ungrouped" survives although the new tree
  // has no group -1.
  expect(other.told()).toEqual({ groups: [groups[0], { name: 'Tower', ids: [10, 11, 13] }] })
  expect(notices.toast?.text).toContain('G20')
  await other.ok.trigger('click') // what the tree does not list now stays as well
  expect(other.told()?.groups?.map(({ name }) => name)).toContain('Ungrouped')
})
