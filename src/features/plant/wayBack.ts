import type { Route } from '@/config/pages'
import { onBack } from '@/shell/page'
import { shell, switchTab } from '@/shell/stack'

/** Leads to a tab from a page that a push message has opened alone. */
export const backToTab = (tab: Route) =>
  onBack(() => {
    const alone = shell.stack.length === 1
    if (alone) switchTab(tab)
    return alone
  })
