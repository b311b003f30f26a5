import './phone/screen'
import { expect, test, vi } from 'vitest'
import { h } from 'vue'
import { endpoints } from '@/api/endpoints'
import type { usePagedList } from '@/features/lists/pagedList'
import { usePage } from '@/shell/page'
import { shell } from '@/shell/stack'
import { seed } from '../cloud/seed'
import { many } from './many'
import { ofList } from './reading/below'
import { sequence, type Equipment } from './sequence'

// only icons that show the value of a command matter here: all others are left out
vi.mock('@/components/Glyph.vue', () => ({
  default: {
    props: ['name'],
    setup: (props: { name: string }) => () =>
      props.name.startsWith('control-') ? h('i', { 'data-glyph': props.name }) : null,
  },
}))
vi.mock('@/components/VirtualList.vue', () => ({
  default: {
    props: ['rows', 'keyOf', 'columns'],
    setup:
      (props: { rows: object[]; keyOf(row: object): string }, { slots }: { slots: { default(row: object): never } }) =>
      () =>
        h(
          'div',
          props.rows.map((row, index) => h('div', { key: props.keyOf(row) }, slots.default({ row, index }))),
        ),
  },
}))
// short pages, so that lists have several of them with few units too
for (const row of Object.values(endpoints))
  if (row.fixed?.pageSize && 'pages' in row) Object.assign(row, { most: 6, fixed: { ...row.fixed, pageSize: 6 } })
vi.mock('@/features/lists/pagedList', async (original) => {
  const real = await original<{ usePagedList: typeof usePagedList }>()
  const { usePagedList: use } = real
  const listed: typeof use = (call, more) => {
    const { route } = usePage()
    const page = shell.drawn.findLast((one) => one.route === route)
    return use((...ask) => ofList(page, () => call(...ask)), more)
  }
  return { ...real, usePagedList: listed }
})

/**
 * People use the app at random, while others and the line do what they like, and every command that reaches the cloud
 * must be what the screen showed. `SEQUENCES=10000` runs more of them, `SEED=7` only the one with this number.
 */
export const prove = (equipment: Equipment) =>
  test(`of ${equipment.name}, what is chosen and set is what is commanded`, async () => {
    seed('en')
    await equipment.long?.()
    const all = await many(100, (number) => sequence(equipment, number))
    const sum = (of: 'commands' | 'plans') => all.reduce((count, one) => count + one[of], 0)
    console.log(`${equipment.name}: ${all.length} sequences with ${sum('commands')} commands and ${sum('plans')} plans`)
    if (all.length < 2) return
    expect(sum('commands')).toBeGreaterThan(all.length / 3)
    if (equipment.makes) expect(sum('plans')).toBeGreaterThan(all.length / 50)
  }, 36_000_000)
