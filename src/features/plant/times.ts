import { timestampToTime } from '@/utils/time'

/** The day of a moment as "2026-03-09". */
export const dayOf = (moment?: number | string) => timestampToTime(moment).slice(0, 10) || '-'
