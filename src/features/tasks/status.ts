import type { TaskStatus, TaskUnit } from '@/api/calls/tasks'
import type { TextKey } from '@/locale'

interface Look {
  /** a class of the style sheet */
  look: string
  glyph: string
  text: TextKey
}

/** How a task ended: each outcome has a colour, a shape and a word. */
export const taskLooks: Readonly<Record<TaskStatus, Look>> = {
  1: { look: 'now', glyph: 'ti-progress', text: 'page.report.running' },
  2: { look: 'part', glyph: 'ti-circle-half-2', text: 'page.report.partRunSuccess' },
  3: { look: 'ok', glyph: 'ti-circle-check-filled', text: 'page.report.runSuccess' },
  4: { look: 'fail', glyph: 'ti-circle-x-filled', text: 'page.report.runFail' },
}

/** How a single unit carried it out. */
export const unitLooks: Readonly<Record<TaskUnit['status'], Look>> = {
  WAITING: { look: 'wait', glyph: 'ti-clock', text: 'page.task.detail.waiting' },
  PROCESSING: { look: 'now', glyph: 'ti-progress', text: 'page.report.running' },
  SUCCESS: { look: 'ok', glyph: 'ti-circle-check-filled', text: 'page.task.detail.runSuccess' },
  FAIL: { look: 'fail', glyph: 'ti-circle-x-filled', text: 'page.task.detail.runFail' },
  PARTIAL_FAIL: { look: 'fail', glyph: 'ti-circle-x-filled', text: 'page.task.detail.runFail' },
}
