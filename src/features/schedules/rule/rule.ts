import { inChinese, t, type TextKey } from '@/locale'
import { spanText } from '@/utils/time'
import { bracketed, listed } from '@/utils/words'

/**
 * On which days a schedule runs. The last part of `scheduleRule`, such as "0 0 0 ? * 1,2,3", lists them: 1 is Monday, 7
 * Sunday.
 */
export interface Repeat {
  /** 1 every day, 2 working days, 3 weekends, 4 public holidays, 0 chosen days */
  repeatMode: number
  scheduleRule: string
  ignoreHoliday: boolean
  /** true for public holidays alone */
  holidaySchedule: boolean
}

/** From when to when a schedule is in force. */
export interface Period {
  /** it repeats every year; undefined until somebody has chosen */
  alwaysEnable?: boolean
  startDate: string
  endDate: string
}

const HEAD = '0 0 0 ? * '

export const repeatModes: readonly { mode: number; text: TextKey; days: readonly number[] }[] = [
  { mode: 1, text: 'page.schedule.create.daily', days: [1, 2, 3, 4, 5, 6, 7] },
  { mode: 2, text: 'page.schedule.create.weekday2', days: [1, 2, 3, 4, 5] },
  { mode: 3, text: 'page.zef.schedule.detail.weekend', days: [6, 7] },
  { mode: 4, text: 'page.zef.schedule.detail.holiday', days: [1, 2, 3, 4, 5, 6, 7] },
  { mode: 0, text: 'page.schedule.create.custom', days: [] },
]
/** Other texts for some of these modes, first made for heat pumps. */
export const plantWords: Readonly<Record<number, TextKey>> = {
  2: 'page.schedule.create.weekday',
  3: 'page.schedule.create.weekend',
  4: 'page.schedule.create.holiday',
  0: 'page.heatPump.schedule.customRepeat',
}

const DAYS = ['mon', 'tue', 'wed', 'thu', 'fri', 'sat', 'sun'] as const
/** 1 is Monday, 7 and 0 are Sunday */
export const dayName = (day: number) => t(`page.repair.${DAYS[(day + 6) % 7]!}`)
export const dayNames = (days: readonly number[]) => listed([...days].sort().map(dayName))

/** The days of a rule, of a schedule or of one of its commands. */
export const daysOf = (rule = ''): number[] => (rule.split(' ')[5] ?? '').split(',').filter(Boolean).map(Number)

/** The fields of a schedule for a choice of days. Only chosen days (mode 0) can leave public holidays out. */
export function repeatOf(mode: number, days: readonly number[] = [], ignoreHoliday = false): Repeat {
  const list = mode === 0 ? [...days].sort() : (repeatModes.find((one) => one.mode === mode)?.days ?? [])
  return {
    repeatMode: mode,
    scheduleRule: HEAD + list.join(','),
    ignoreHoliday: mode === 0 && ignoreHoliday,
    holidaySchedule: mode === 4,
  }
}

/** The rule of a command that runs at "08:05" on the days of the schedule: "0 5 8 ? * 1,2,3". */
export function commandRule(runTime: string, scheduleRule: string): string {
  const [hour, minute] = runTime.split(':').map(Number)
  return `0 ${minute} ${hour}${scheduleRule.slice(5)}`
}

/** "Every day", or "Mon, Wed (Skip holidays)"; an empty text while nothing is chosen. */
export function repeatText(
  { repeatMode, scheduleRule, ignoreHoliday }: Partial<Repeat>,
  words: typeof plantWords = {},
): string {
  if (repeatMode === undefined) return ''
  const mode = repeatModes.find((one) => one.mode === Number(repeatMode))
  if (!mode) return ''
  // some of the text packs call it "weekly", which does not say when
  if (mode.mode === 3 && !words[3]) return t(mode.text) + bracketed(dayNames(mode.days))
  // "Workday" alone does not say that public holidays are left out
  if (mode.mode === 2) return t(words[2] ?? mode.text) + bracketed(t('schedule.noHolidays'))
  if (mode.mode) return t(words[mode.mode] ?? mode.text)
  return dayNames(daysOf(scheduleRule)) + (ignoreHoliday ? bracketed(t('page.schedule.create.ignoreHolidays')) : '')
}

/** "2027-01" as it heads a calendar. */
export const monthText = (month: string) =>
  t('schedule.monthOf', {
    year: month.slice(0, 4),
    month: inChinese() ? Number(month.slice(5)) : month.slice(5),
  })

/** The days that are left out, as they are stored: "2024-05-01" or "2024-05-03~2024-05-05", joined with ",". */
export const excludedParts = (excludeDate?: string | null) => (excludeDate ?? '').split(',').filter(Boolean)
export const excludedText = (part: string) => spanText(...part.split('~'))
export const leftOutText = (excludeDate?: string | null) => listed(excludedParts(excludeDate).map(excludedText))
