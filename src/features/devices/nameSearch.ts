import { onScopeDispose } from 'vue'
import type { Route } from '@/config/pages'
import { appEvent } from '@/shell/events'
import { open } from '@/shell/stack'

const found = appEvent<{ asker: string; text: string }>()
let askers = 0

type Suggest = (text: string) => Promise<readonly string[] | undefined>
const lists = new Map<string, Suggest>()
/** For search pages: the names that the list can show, if there still is one that asked. */
export const suggestFor = (asker?: string) => lists.get(asker ?? '')

/**
 * The search field of a list: opens the search page and hears the text that was chosen there. `suggest` gives the names
 * that a text would find.
 */
export function useNameSearch(page: Route, heard: (text: string) => void, suggest?: Suggest) {
  const asker = String(++askers)
  if (suggest) {
    lists.set(asker, suggest)
    onScopeDispose(() => lists.delete(asker))
  }
  found.on((answer) => answer.asker === asker && heard(answer.text))
  return { search: (text = '') => open(page, { v: text, asker }) }
}

/** For search pages: gives the text to the list that asked, and to no other. */
export const answerSearch = (asker: string | undefined, text: string) => found.emit({ asker: asker ?? '', text })
