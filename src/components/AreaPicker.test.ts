/*
 * Checks the area picker in two steps: first the loader that sorts a tree and gives it out level
 * by level, then the mounted component that uses it. The component tests press buttons by their
 * text and compare the rows shown and the events emitted. Promises are flushed after each press,
 * since a level is loaded asynchronously.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { areaTree, firstLetter, type AreaNode } from './AreaPicker'
import AreaPicker from './AreaPicker.vue'

const tree: AreaNode[] = [
  { code: '31', name: '上海市', children: [{ code: '3101', name: '黄浦区' }] },
  {
    code: '11',
    name: '北京市',
    children: [
      { code: '1102', name: '西城区' },
      { code: '1101', name: '东城区' },
    ],
  },
]
const names = (areas: readonly AreaNode[]) => areas.map((one) => `${one.letter} ${one.name}`)

test('the tree is asked for once, and each level is sorted by the sound of its names', async () => {
  const ask = vi.fn<() => Promise<AreaNode[]>>(() => Promise.resolve(tree))
  const load = areaTree(ask)
  expect(names(await load())).toEqual(['B 北京市', 'S 上海市'])
  expect(names(await load(tree[1]))).toEqual(['D 东城区', 'X 西城区'])
  // An area that is not in the tree has no level below it, which is an empty list and no error.
  expect(await load({ code: '99', name: '' })).toEqual([])
  expect(ask).toHaveBeenCalledTimes(1)
  expect([...'安重鄂江罗茂日绥厦云浙b'].map(firstLetter).join('')).toBe('ACEJLMRSXYZB')
  // The letter depends on the whole name, not on its first character alone: 乐 gives Y in 乐清市 but L
  // in 乐山市.
  expect(['番禺区', '乐清市', '乐山市'].map(firstLetter)).toEqual(['P', 'Y', 'L'])
})

// The picker's buttons are looked up inside this element, so it has to exist before mounting;
// setting it anew also removes what the last test left.
beforeEach(() => void (document.body.innerHTML = '<div id="overlays"></div>'))

async function picker(value: AreaNode[] = []) {
  const load = vi.fn<(parent?: AreaNode) => Promise<readonly AreaNode[]>>(areaTree(() => Promise.resolve(tree)))
  const wrapper = mount(AreaPicker, { props: { open: true, value, load }, attachTo: document.body })
  await flushPromises()
  const press = async (text: string) => {
    ;[...document.querySelectorAll<HTMLElement>('#overlays button')]
      .find((one) => one.textContent.includes(text))!
      .click()
    await flushPromises()
  }
  const rows = () => [...document.querySelectorAll('.choices .grow')].map((one) => one.textContent)
  return { wrapper, load, press, rows }
}

test('goes down to the last level and gives the whole path', async () => {
  const { wrapper, press, rows } = await picker()
  await press('北京市')
  await press('西城区')
  expect(rows()).toEqual(['东城区', '西城区'])
  // Replaces 西城区 on the same level instead of going deeper, so the path ends in 1101 alone.
  await press('东城区')
  await press('common.confirm')
  expect((wrapper.emitted('ok')![0] as [AreaNode[]])[0].map((one) => one.code)).toEqual(['11', '1101'])
})

test('an unfinished path gives nothing; a chosen one opens on its last level', async () => {
  const { wrapper, press, rows } = await picker([tree[0]!, tree[0]!.children![0]!])
  expect(rows()).toEqual(['黄浦区'])
  await press('common.confirm')
  expect(wrapper.emitted('ok')).toBeUndefined()
  // Confirming still closes the picker, but without an `ok`.
  expect(wrapper.emitted('update:open')).toEqual([[false]])
})

test('a slow answer of a level that was left does not replace the list', async () => {
  let answer: (areas: readonly AreaNode[]) => void = () => undefined
  const { wrapper, press, rows } = await picker()
  await wrapper.setProps({
    load: (parent?: AreaNode) => (parent ? new Promise((done) => (answer = done)) : Promise.resolve(tree)),
  })
  await press('北京市')
  // Leaves the level again while its request is open, so the answer below comes too late and the
  // top level must stay.
  await press('北京市')
  answer(tree[1]!.children!)
  await flushPromises()
  expect(rows()).toEqual(['上海市', '北京市'])
})
