import type { Timed } from '@/features/schedules/commands/CommandPage.vue'
import type { Draft } from '@/features/schedules/wizard/draft'
import type { Unit } from '@/features/schedules/kind'
import { question } from '@/features/schedules/wizard/question'

/** A command of a schedule is composed on a page of its own; switching on and later off makes two. */
export const commandQuestion = question<{ draft: Draft; units: readonly Unit[]; index?: number }, readonly Timed[]>(
  'schedule_command',
)
