import type { Words } from '../model/machines'
import { chance } from '../core/clock'
import { State, stateOf, type GridTask } from './gridTasks'

const HOUR = 3_600_000

/** A province pays in one of these ways; points count as much as yuan. */
export const FORMS = {
  cash: ['Cash', '现金'],
  prepaid: ['Electricity prepayment', '预存电费'],
  point: ['Grid points', '电网积分'],
} satisfies Record<string, Words>
type Form = keyof typeof FORMS
/** The app shows this text in red. */
export const MISSED: Words = ['Response not meeting standards', '响应未达标']

/** The share of what was asked that has to be given, and the yuan for a kWh. */
export const ENOUGH = 0.8
export const PRICE = 4

interface Bonus {
  at: number
  account: string
  /** none where the response missed its target */
  form?: Form
  yuan: number
}

/** What a task brought to each account that it concerned. */
export function bonusesOf(one: GridTask): Bonus[] {
  const { id, type, accounts, start, end, target, given = 0 } = one
  if (type === '03' || stateOf(one) !== State.over) return []
  const energy = (given * (end - start)) / HOUR / accounts.length
  return accounts.map((account): Bonus => {
    if (given < target * ENOUGH) return { at: end, account, yuan: 0 }
    const dice = chance(id, account, 'form')
    const form = dice < 0.6 ? 'cash' : dice < 0.85 ? 'prepaid' : 'point'
    return { at: end, account, form, yuan: Math.round(energy * PRICE * 100) / 100 }
  })
}
