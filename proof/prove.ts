import './phone/screen'
import { expect, test, vi } from 'vitest'
import { h } from 'vue'
import type { usePagedList } from '@/features/lists/pagedList'
import { seed } from '../cloud/seed'
import { sequence, type Equipment } from './sequence'

// of all signs only those tell something that show a command's value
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
// lists turn pages with few units too
vi.mock('@/features/lists/pagedList', async (original) => {
  const real = await original<{ usePagedList: typeof usePagedList }>()
  return { ...real, usePagedList: (call: never, more: object) => real.usePagedList(call, { ...more, size: 6 }) }
})

const { SEQUENCES = 100, SEED } = process.env
/** after so many that differ it ends */
const MOST = 20

/**
 * People use the app at random, while others and the line do what they like, and every command that reaches the cloud must
 * be what the screen showed. `SEQUENCES=10000` goes on for longer; `SEED=7` does again only what one number stands for.
 */
export const prove = (equipment: Equipment) =>
  test(`of ${equipment.name}, what is chosen and set is what is commanded`, async () => {
    seed('en')
    await equipment.long?.()
    if (SEED) return void (await sequence(equipment, Number(SEED)))
    const sum = { commands: 0, plans: 0 }
    const wrong: Error[] = []
    for (let i = 1; i <= Number(SEQUENCES) && wrong.length < MOST; i++)
      try {
        const { commands, plans } = await sequence(equipment, i)
        sum.commands += commands
        sum.plans += plans
      } catch (error) {
        wrong.push(error as Error)
      }
    console.log(`${equipment.name}: ${SEQUENCES} sequences with ${sum.commands} commands and ${sum.plans} plans`)
    if (wrong.length > 1)
      console.log(
        wrong.map(({ message }) => message.slice(0, message.indexOf(', for ')).replaceAll('\n', ' ')).join('\n'),
      )
    if (wrong[0]) throw wrong[0]
    expect(sum.commands).toBeGreaterThan(Number(SEQUENCES) / 2)
    if (equipment.makes) expect(sum.plans).toBeGreaterThan(Number(SEQUENCES) / 50)
  }, 36_000_000)
