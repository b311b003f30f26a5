import { shallowRef } from 'vue'
import { api } from '@/api/client'
import type { Texts } from '@/api/calls/account'
import { wordOf } from '@/api/dictionaries'
import { t } from '@/locale'

/** a heat pump or an indoor unit */
type Unit = { masterOutdoorFaultCause?: { value?: string | number } }
const causes = shallowRef<Readonly<Record<string, Texts>>>()
const OTHER = 'OTHER'
let asked = false

/** Why a unit is offline, in words, if its gateway knows. The words are fetched when the first one is needed. */
function causeOf({ masterOutdoorFaultCause }: Unit): { code: string; words?: string } | undefined {
  const code = String(masterOutdoorFaultCause?.value ?? '')
  if (!code) return undefined
  if (!asked) {
    asked = true
    api.getDeviceOfflineFaultMap().then(
      // eslint-disable-next-line velacor/late-answers -- a dictionary, which is asked for once
      ({ data = [] }) => (causes.value = Object.fromEntries(data.map((one) => [one.value, one.i18nValue]))),
      () => (asked = false),
    )
  }
  const known = causes.value?.[code]
  return { code, words: known && wordOf(known, code === OTHER ? 'page.task.detail.outline' : undefined) }
}

/** "Offline: no power" */
export function offlineText(unit: Unit): string {
  const cause = causeOf(unit)
  if (!cause) return t('page.device.offline.default')
  if (cause.code === OTHER) return cause.words || t('page.task.detail.outline')
  return `${t('page.task.detail.outline')}: ${cause.words || cause.code}`
}

/** Why a unit is offline, and what can be done about it. */
export function offlineAdvice(unit: Unit): { cause: string; advice: string } {
  const cause = causeOf(unit)
  return cause?.words
    ? {
        cause: cause.code === OTHER ? cause.words : `${cause.code} (${cause.words})`,
        advice: t('page.device.edit.offlineTips2'),
      }
    : { cause: t('page.device.offline.default'), advice: t('page.device.edit.offlineTips3') }
}
