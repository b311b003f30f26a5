/*
 * Checks that a chosen text reaches only the search field whose asker id came with it; the mocked
 * open records that id instead of showing a page.
 */
import { effectScope } from 'vue'
import { expect, it, vi } from 'vitest'
import { open } from '@/shell/stack'
import { answerSearch, useNameSearch } from './nameSearch'

vi.mock('@/shell/stack', () => ({ open: vi.fn() }))

it('gives the text to the list that asked, and to no other that is still open', () => {
  const heard: string[] = []
  const page = effectScope()
  const fans = page.run(() => useNameSearch('pages/fcu/search-history/index', (text) => heard.push(`fans ${text}`)))!
  useNameSearch('pages/zef-search-history/index', (text) => heard.push(`units ${text}`))
  fans.search('old')
  const { asker, v } = vi.mocked(open).mock.calls[0]![1]! as { asker: string; v: string }
  expect(v).toBe('old')
  answerSearch(asker, 'lobby')
  expect(heard).toEqual(['fans lobby'])
  // The listener ends with its scope, so the text given afterwards adds no second entry.
  page.stop()
  answerSearch(asker, 'late')
  expect(heard).toHaveLength(1)
})
