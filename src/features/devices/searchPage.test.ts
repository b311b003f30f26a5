/*
 * Mounts the search page with the query that a real useNameSearch passes to open, so that the
 * asker id links both sides as it does between two pages. Opening is mocked to keep the query
 * only; the rest of the stack module stays real. Each test then works the page by its field and
 * buttons and looks at its rows, or at what the list has heard.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { ref } from 'vue'
import { beforeEach, expect, it, vi } from 'vitest'
import { newHooks, pageKey } from '@/shell/page'
import { lastSearches } from './lastSearches'
import NameSearch from './NameSearch.vue'
import { useNameSearch } from './nameSearch'

/**
 * vi.mock is moved above the imports, so what its factory uses has to be hoisted as well.
 */
const opened = vi.hoisted(() => ({ query: {} as Record<string, string> }))
vi.mock('@/shell/stack', async (original) => ({
  ...(await original<object>()),
  open: (_: string, query: Record<string, string>) => (opened.query = query),
}))

/** The search page as a list that was searched for "Lobby" opens it, and what the list hears. */
function open(gives: boolean) {
  const heard: string[] = []
  // This has to come first, since it fills the query that the page below is given.
  useNameSearch('pages/zef-search-history/index', (text) => heard.push(text)).search('Lobby')
  const shown = ref(true)
  const page = { route: '', query: opened.query, shown, onTop: shown, scroller: ref(), hooks: newHooks() }
  const search = mount(NameSearch, {
    props: { gives, suggest: async (text: string) => [`${text} 1`] },
    global: { provide: { [pageKey as symbol]: page } },
  })
  return { heard, search, rows: () => search.findAll('.row').map((row) => row.text()) }
}
// The store outlives a single test, so it is set anew before each one.
beforeEach(() => lastSearches.set(['Lobby', 'Hall']))

it('begins with the last searches, also when the list is narrowed already, and suggests names to whoever types', async () => {
  const { search, rows } = open(false)
  // The query holds "Lobby", yet the rows are the stored searches and not the suggestion "Lobby
  // 1".
  expect(rows()).toEqual(['Lobby', 'Hall'])
  await search.find('input').setValue('Of')
  await flushPromises()
  expect(rows()).toEqual(['Of 1'])
})

it.each([
  ['what was typed by "Cancel"', true, ['Of']],
  ['nothing by "Cancel" where it only leaves', false, []],
])('gives the list %s', async (_, gives, told) => {
  const { search, heard } = open(gives)
  await search.find('input').setValue('Of')
  await search.find('.plain').trigger('click')
  expect(heard).toEqual(told)
})

it('gives the list an empty text by the button that empties the field', async () => {
  const { search, heard } = open(true)
  await search.find('.field button').trigger('click')
  // An empty text is an answer too: the list hears it once, unlike leaving, which tells it
  // nothing.
  expect(heard).toEqual([''])
})
