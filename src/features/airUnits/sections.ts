/*
 * Turns sections into tabs in the order given, translating each name at the time of the call.
 */
import type { Section } from '@/features/control/spec'
import { t } from '@/locale'

const NAMES = {
  normal: 'page.device.detail.commonControl',
  lock: 'page.device.detail.advanceControl',
  eco: 'page.device.detail.ecoControl',
} as const

/** The sections of commands as tabs. */
export const tabsOf = (sections: readonly Section[]) => sections.map((val) => ({ val, name: t(NAMES[val]) }))
