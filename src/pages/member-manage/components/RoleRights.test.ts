/*
 * Mounts the editor of a role's rights against a faked client and compares the ids that it sends.
 * The fake answers from `calls`, which is refilled before each test, so a test changes the cloud's
 * answers by writing to that object.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import type { MenuItem } from '@/api/calls/members'
import { CallError } from '@/api/client'
import { session } from '@/store/session'
import RoleRights from './RoleRights.vue'

/**
 * `vi.mock` runs before the imports, so what its factory uses has to be hoisted too.
 */
const calls = vi.hoisted(() => ({ held: [] as unknown[], all: [] as unknown[], sent: [] as number[], fails: false }))
// The rest of the client stays real, including the `CallError` that is thrown below.
vi.mock('@/api/client', async (original) => ({
  ...(await original<object>()),
  api: {
    postMenuPermissionListByRole: async () => ({ data: calls.held }),
    postMenuPermissionList: async () => {
      if (calls.fails) throw new CallError('no answer')
      return { data: calls.all }
    },
    async postMenuPermissionUpdate({ menuIds }: { menuIds: number[] }) {
      calls.sent = menuIds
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
/** what is stored */
async function saved(view: Awaited<ReturnType<typeof show>>) {
  await (view.vm as unknown as { save(): Promise<unknown> }).save()
  // Sorts as text, which is right for these ids of one digit.
  return calls.sent.toSorted()
}
const ready = (view: Awaited<ReturnType<typeof show>>) => (view.vm as unknown as { ready: boolean }).ready

beforeEach(() => {
  session.setKind('zef')
  // With the kind `zef`, items 1, 2 and 4 can be ticked. Items 3 and 5 belong to `lift`, and the
  // role holds just 5 of them.
  calls.all = [item(1, 'zef', [item(2, 'zef'), item(3, 'lift')]), item(4, 'common'), item(5, 'lift')]
  calls.held = [item(1, 'zef'), item(5, 'lift')]
  calls.fails = false
})

test('what a role holds of other kinds outlives "Select all", on and off', async () => {
  const view = await show()
  const all = view.get('[role=checkbox]')
  await all.trigger('click')
  // 3 is missing because the role never held it; 5 stays although this page doesn't offer it.
  expect(await saved(view)).toEqual([1, 2, 4, 5])
  await all.trigger('click')
  // Clearing everything takes away 1, 2 and 4 but must leave 5.
  expect(await saved(view)).toEqual([5])
})

test('a list that did not load cannot be saved, and can be asked for again', async () => {
  calls.fails = true
  const view = await show()
  expect(ready(view)).toBe(false)
  calls.fails = false
  await view.get('.empty button').trigger('click')
  await flushPromises()
  // After the second load the save sends what the role held, unchanged.
  expect([ready(view), await saved(view)]).toEqual([true, [1, 5]])
})
