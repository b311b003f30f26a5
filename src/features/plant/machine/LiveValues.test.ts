/*
 * Mounts the component with a `fetch` that answers reads at once and leaves each new favourite
 * without an answer. Both stars are then clicked, and both names must have been sent.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { ref } from 'vue'
import { expect, test, vi } from 'vitest'
import { newHooks, pageKey } from '@/shell/page'
import LiveValues from './LiveValues.vue'

test('a favourite can be chosen while another one is still on its way', async () => {
  const value = (en: string) => ({ title: { en }, value: '7', type: 'number', group: [{ desc: { en: 'Water' } }] })
  const sent: string[] = []
  vi.stubGlobal('fetch', (url: string, { body }: { body: string }) => {
    if (!url.includes('addRealtimeCollect'))
      return Promise.resolve(Response.json({ data: url.includes('listRealtimeData') ? ['In', 'Out'].map(value) : [] }))
    sent.push(...JSON.parse(body).paramNameList)
    // Never settles, so the first favourite is still on its way when the second star is clicked.
    return new Promise(() => undefined)
  })
  const shown = ref(true)
  const page = { route: '', query: {}, shown, onTop: shown, scroller: ref(), hooks: newHooks() }
  const values = mount(LiveValues, { props: { nid: 'n1' }, global: { provide: { [pageKey as symbol]: page } } })
  // The stars are looked up only after the mocked values have arrived.
  await flushPromises()
  for (const star of values.findAll('.icon-btn')) await star.trigger('click')
  expect(sent).toEqual(['In', 'Out'])
})
