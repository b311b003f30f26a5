import type { Timed } from '@/features/schedules/commands/CommandPage.vue'
import type { Draft } from '@/features/schedules/wizard/draft'
import type { Unit } from '@/features/schedules/kind'
import { question } from '@/features/schedules/wizard/question'

/** Asks the page that composes a command. It answers with two if units are to be switched on and later off again. */
export const commandQuestion = question<{ draft: Draft; units: readonly Unit[]; index?: number }, readonly Timed[]>(
  'schedule_command',
)
