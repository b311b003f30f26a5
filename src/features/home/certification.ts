import { reactive } from 'vue'
import type { Verification } from '@/api/calls/account'

/** What the cloud's settings say of the certification of companies. */
export interface Rules {
  remind?: string
  /** a day, as text */
  deadline?: string
}

const MISSING: readonly (Verification | undefined)[] = [0, 3]
const UNDER_REVIEW: Verification = 2

/** Whether a company is to be reminded, and whether it is too late to put it off. */
export function reminderFor(status: Verification | undefined, { remind = '', deadline = '' }: Rules, now = Date.now()) {
  const late = Date.parse(deadline.replace(' ', 'T')) < now
  if (remind.toLowerCase() === 'false' || status === undefined) return undefined
  if (MISSING.includes(status)) return { about: status === 3 ? 'refused' : 'missing', late } as const
  return status === UNDER_REVIEW && late ? ({ about: 'review', late } as const) : undefined
}

/** Companies whose people want to hear no more of it until the app starts again. */
export const putOffFor = reactive(new Set<string>())
