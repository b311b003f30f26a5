import type { Weather } from '@/api/calls/home'
import { inChinese, t } from '@/locale'
import { decimal } from '@/utils/figures'

const degrees = (value?: number | string | null) =>
  value === undefined || value === null || value === '' || Number.isNaN(Number(value)) ? '-' : decimal(value, 1)

function read(text?: string) {
  let latest: Weather['data']
  try {
    latest = (JSON.parse(text ?? '') as Weather | null)?.data
  } catch {
    // not JSON: nothing is known
  }
  const { city, cityEn, name } = latest?.location ?? {}
  return {
    place: (inChinese() ? city : cityEn) || name || '--',
    today: latest?.days?.[0],
    now: latest?.observe,
  }
}

/** "Nordhafen · 2.0 – 7.5°C" from the weather service's text; a missing figure is "-". Empty without a forecast. */
export function weatherLine(text?: string): string {
  const { place, today } = read(text)
  if (!today) return ''
  return `${place} · ${degrees(today.nightLowTemperature)} – ${degrees(today.dayHighTemperature)}°C`
}

/** The air at this moment, which decides how much energy cooling takes: "Nordhafen · 13°C · Humidity 61%". */
export function airLine(text?: string): string {
  const { place, now } = read(text)
  if (!now) return ''
  return `${place} · ${degrees(now.temperature)}°C · ${t('page.zefnh.shidu')} ${decimal(now.wetness ?? '--')}%`
}
