import { shallowRef } from 'vue'
import { api } from '@/api/client'
import { isDomestic } from '@/config/build'
import { stored } from '@/shell/storage'

/** Public holidays, and the days of weekends that are worked instead. Both are known for China alone. */
type Holiday = { holiday: string; type: 0 | 1 }

const kept = stored<Holiday[]>('holidays')
const days = shallowRef(new Map((isDomestic ? kept.get() : [])?.map(({ holiday, type }) => [holiday, type])))
const asked = new Map<string, Promise<void>>()

/** Whether the app knows public holidays. Outside China only the cloud does. */
export const knowsHolidays = isDomestic

const isKnown = (year: string) => [...days.value.keys()].some((day) => day.startsWith(year))

async function read(year: string) {
  try {
    const { data } = await api.getHolidayList({ year })
    const others = [...days.value].filter(([day]) => !data?.length || !day.startsWith(year))
    // eslint-disable-next-line velacor/late-answers -- each year has a question of its own
    days.value = new Map([...others, ...(data ?? []).map((one) => [one.holiday, one.type] as const)])
    // eslint-disable-next-line velacor/late-answers -- the same
    kept.set(Array.from(days.value, ([holiday, type]) => ({ holiday, type })))
  } catch {
    asked.delete(year)
  }
}

/**
 * Has the holidays of these years, "2026", ready for `dayOff`; a year that could not be read is asked for again. What is
 * known from before serves meanwhile: holidays are announced, and may change, until shortly before the year.
 */
export async function loadHolidays(...years: readonly string[]) {
  if (!isDomestic) return
  for (const year of years) if (!asked.has(year)) asked.set(year, read(year))
  await Promise.all(years.map((year) => (isKnown(year) ? undefined : asked.get(year))))
}

/** "free", "worked", or neither for an ordinary day. */
export function dayOff(day: string): 'free' | 'worked' | undefined {
  const type = days.value.get(day)
  return type === undefined ? undefined : type ? 'worked' : 'free'
}
