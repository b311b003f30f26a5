import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import type { MenuItem } from '@/api/calls/members'
import { session } from '@/store/session'
import RoleRights from './RoleRights.vue'

const calls = vi.hoisted(() => ({ held: [] as unknown[], all: [] as unknown[], fails: false }))
vi.mock('@/api/client', async (original) => ({
  ...(await original<object>()),
  api: {
    postMenuPermissionListByRole: async () => ({ data: calls.held }),
    postMenuPermissionList: async () => {
      if (calls.fails) throw new Error('no answer')
      return { data: calls.all }
    },
    postMenuPermissionUpdate: async ({ menuIds }: { menuIds: number[] }) => {
      calls.held = menuIds.map((id) => item(id, 'zef'))
      return { success: true }
    },
  },
}))

const item = (id: number, tag: string, subList: MenuItem[] = []): MenuItem => ({
  id,
  name: `m${id}`,
  type: 1,
  tags: [tag],
  subList,
})
const show = async () => {
  const view = mount(RoleRights, { props: { roleId: 'r' }, global: { stubs: { TickTree: true } } })
  await flushPromises()
  return view
}
/** what the role holds once it is saved */
async function ids(view: Awaited<ReturnType<typeof show>>) {
  await (view.vm as unknown as { save(): Promise<unknown> }).save()
  return (calls.held as MenuItem[]).map(({ id }) => id).toSorted()
}
const ready = (view: Awaited<ReturnType<typeof show>>) => (view.vm as unknown as { ready: boolean }).ready

beforeEach(() => {
  session.setKind('zef')
  calls.all = [item(1, 'zef', [item(2, 'zef'), item(3, 'lift')]), item(4, 'common'), item(5, 'lift')]
  calls.held = [item(1, 'zef'), item(5, 'lift')]
  calls.fails = false
})

test('what a role holds of other kinds outlives "Select all", on and off', async () => {
  const view = await show()
  const all = view.get('[role=checkbox]')
  await all.trigger('click')
  expect(await ids(view)).toEqual([1, 2, 4, 5])
  await all.trigger('click')
  expect(await ids(view)).toEqual([5])
})

test('a list that did not load cannot be saved, and can be asked for again', async () => {
  calls.fails = true
  const view = await show()
  expect(ready(view)).toBe(false)
  calls.fails = false
  await view.get('.empty button').trigger('click')
  await flushPromises()
  expect([ready(view), await ids(view)]).toEqual([true, [1, 5]])
})
