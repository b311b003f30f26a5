import type { BrowserContext, TestInfo } from '@playwright/test'
import { chance, dayText, now, setClock } from '../cloud/core/clock'

/**
 * Moments at which something turns over, each with the zone of the phone; most machines stand at GMT+01:00. A journey
 * begins at one of them, by its title: so it depends neither on when nor on where it runs. `npx playwright test --repeat-each 6`
 * takes each journey through all of them. None lies in March, April, October or November, when the home asks first what
 * shall become of mode locks.
 */
const BEGINNINGS = [
  ['2026-12-22T09:20Z', 'Europe/Berlin'], // a working day
  ['2026-12-31T22:45Z', 'Europe/Berlin'], // the last minutes of a year
  ['2027-01-31T22:45Z', 'Pacific/Auckland'], // the last minutes of a month that is over on the phone
  ['2028-02-28T23:20Z', 'Pacific/Honolulu'], // a leap day has begun, but neither in Greenwich nor on the phone
  ['2027-09-25T13:45Z', 'Pacific/Auckland'], // the phone is about to put its clock forward
  ['2027-05-01T14:30Z', 'Asia/Kolkata'], // a Saturday and holiday; half an hour lies between the zones
] as const

export function beginningOf({ title, repeatEachIndex }: TestInfo) {
  const first = Math.floor(chance(title) * BEGINNINGS.length)
  return BEGINNINGS[(first + repeatEachIndex) % BEGINNINGS.length]!
}

/** Runs in a page: puts its dates ahead by `more` ms, while timers run as usual. */
function moveDates(more: number) {
  const { now } = Date
  const later = () => now() + more
  window.Date = new Proxy(Date, {
    construct: (Before, given) => Reflect.construct(Before, given.length ? given : [later()]) as Date,
    get: (Before, key) => (key === 'now' ? later : (Reflect.get(Before, key) as unknown)),
  })
}

/** One clock for the cloud and the phone. */
export class Clock {
  private ahead = 0
  private start?: { dispose(): Promise<void> }
  constructor(private readonly phone: BrowserContext) {}

  async set(time: number) {
    setClock(time, 1)
    const before = this.ahead
    this.ahead = time - Date.now()
    await this.start?.dispose()
    this.start = await this.phone.addInitScript(moveDates, this.ahead)
    for (const page of this.phone.pages()) await page.evaluate(moveDates, this.ahead - before)
  }

  /** Soon after the next midnight where the machines stand. */
  untilNight = () => this.set(Date.parse(`${dayText(now() + 86_400_000, 1)}T00:20+01:00`))
}
