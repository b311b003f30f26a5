import { shallowRef } from 'vue'
import { api } from '@/api/client'
import { cloudLang, t, textLang } from '@/locale'

/** a heat pump or an indoor unit */
type Unit = { masterOutdoorFaultCause?: { value?: string | number } }
type Causes = Readonly<Record<string, Partial<Record<string, string>>>>
const causes = shallowRef<Causes>()
let asked = false

/** Why a unit is offline, in words, if its gateway knows. The words are fetched when the first one is needed. */
function causeOf({ masterOutdoorFaultCause }: Unit): { code: string; words?: string } | undefined {
  const code = String(masterOutdoorFaultCause?.value ?? '')
  if (!code) return undefined
  if (!asked) {
    asked = true
    api.getDeviceOfflineFaultMap().then(
      ({ data = [] }) => (causes.value = Object.fromEntries(data.map((one) => [one.value, one.i18nValue]))),
      () => (asked = false),
    )
  }
  return { code, words: causes.value?.[code]?.[cloudLang(textLang())] }
}

/** "Offline: no power" */
export function offlineText(unit: Unit): string {
  const cause = causeOf(unit)
  if (!cause) return t('page.device.offline.default')
  if (cause.code === 'OTHER') return cause.words ?? t('page.task.detail.outline')
  return `${t('page.task.detail.outline')}: ${cause.words ?? cause.code}`
}

/** Why a unit is offline, and what can be done about it. */
export function offlineAdvice(unit: Unit): { cause: string; advice: string } {
  const cause = causeOf(unit)
  return cause?.words
    ? {
        cause: cause.code === 'OTHER' ? cause.words : `${cause.code} (${cause.words})`,
        advice: t('page.device.edit.offlineTips2'),
      }
    : { cause: t('page.device.offline.default'), advice: t('page.device.edit.offlineTips3') }
}
