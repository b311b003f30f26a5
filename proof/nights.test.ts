import { expect, test, vi } from 'vitest'
import { repeatOf } from '@/features/schedules/rule/rule'
import { longRun } from '@/features/schedules/rule/runDays'
import { addDays } from '@/utils/days'
import { daysFrom, runsOn } from '../cloud/schedules/days'
import { restAs } from '../cloud/schedules/holidays'
import { diceOf } from './dice'
import { many } from './many'

const HOUR = 3_600_000
const TODAY = '2026-12-23'

/** The longest time for which a schedule leaves units on, in hours, as the cloud runs it for two years. */
function longest(
  schedule: Parameters<typeof runsOn>[0],
  commands: readonly { runTime: string; on: boolean }[],
): number {
  let since: number | undefined
  let most = 0
  const end = addDays(TODAY, 2 * 366)
  for (const day of daysFrom(addDays(TODAY, 1), end).filter((one) => runsOn(schedule, one)))
    for (const { runTime, on } of commands) {
      const at = Date.parse(`${day}T${runTime}Z`)
      if (since !== undefined) most = Math.max(most, at - since)
      since = on ? (since ?? at) : undefined
    }
  return Math.max(most, since === undefined ? 0 : Date.parse(end) - since) / HOUR
}

/** Makes a schedule that switches on and off. Gives whether it leaves units on for more than a day. */
async function plan(seed: number): Promise<boolean> {
  const dice = diceOf(seed)
  const startDate = addDays(TODAY, -dice.below(300))
  const alwaysEnable = dice.happens(0.5)
  const whole = addDays(startDate, 364)
  const days = [1, 2, 3, 4, 5, 6, 7].filter(() => dice.happens(0.9))
  const left = addDays(TODAY, dice.below(300))
  const schedule = {
    ...repeatOf(dice.of([0, 0, 1, 1, 2, 3, 4]), days.length ? days : [1], dice.happens(0.3)),
    startDate,
    alwaysEnable,
    endDate: dice.happens(0.5) ? whole : addDays(TODAY, 1 + dice.below(300)),
    excludeDate: dice.happens(0.2) ? `${left}~${addDays(left, dice.below(4))}` : '',
  }
  const times = ['06:00', '09:00', '17:00', '22:00'].filter(() => dice.happens(0.7))
  const commands = times.map((runTime) => ({ runTime, on: dice.happens(0.5) }))
  if (!commands.some(({ on }) => on) || commands.every(({ on }) => on)) return false
  if (startDate.endsWith('03-01')) return false // until 28 February, every year: a leap day is left out
  const asked = await longRun(schedule, commands)
  const hours = longest(schedule, commands)
  // abroad the app does not know the holidays, and says so
  if ((!asked || asked.on.includes(' ')) && !!asked !== hours > 24)
    throw new Error(
      `${JSON.stringify([schedule, commands])} leaves units on for ${hours} hours, and the app says ${JSON.stringify(asked)}\nSEED=${seed} does it again, for nights`,
    )
  return hours > 24
}

test('a schedule leaves machines on for more than a day only where the app has asked', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: Date.parse(`${TODAY}T23:30Z`) })
  restAs('en')
  const all = await many(400, plan)
  if (all.length > 1) expect(all.filter(Boolean).length).toBeGreaterThan(all.length / 10)
})
