import type { ControlItem } from '@/api/calls/control'

/** The commands that a shortcut or a task keeps as a text; none when it cannot be read. */
export function itemsIn(text = ''): ControlItem[] {
  try {
    const items: unknown = JSON.parse(text)
    return Array.isArray(items) ? (items as ControlItem[]) : []
  } catch {
    return []
  }
}
