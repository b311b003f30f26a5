import type { Route } from '@/config/pages'
import { appEvent } from '@/shell/events'
import { open } from '@/shell/stack'

const found = appEvent<{ asker: string; text: string }>()
let askers = 0

/** The search field of a list: opens the search page and hears the text that was chosen there. */
export function useNameSearch(page: Route, heard: (text: string) => void) {
  const asker = String(++askers)
  found.on((answer) => answer.asker === asker && heard(answer.text))
  return { search: (text = '') => open(page, { v: text, asker }) }
}

/** For search pages: gives the text to the list that asked, and to no other. */
export const answerSearch = (asker: string | undefined, text: string) => found.emit({ asker: asker ?? '', text })
