import { kinds, type KindId } from '@/config/kinds'
import { forgetProject, moveToTenant } from './tenant'
import { switchLang, t } from '@/locale'
import { toast } from '@/shell/notices'
import { restart } from '@/shell/start'
import { setTheme, type ThemeName } from '@/shell/theme'
import { serviceCentre, type Centre } from '@/store/keys'
import { session } from '@/store/session'
import { centreSessions } from '@/features/account/keys'

/**
 * The choices that change everything on screen. Each is stored, and then the app starts again, so that no page has to
 * react.
 */

export async function switchTenant(tenantId: string) {
  await moveToTenant(tenantId)
  restart()
}

export function switchKind(kind: KindId) {
  if (!kinds[kind].energyHome) session.setModel('ywmodel')
  forgetProject()
  session.setKind(kind)
  restart({ device_type: kind })
}

export function switchModel(model: 'ywmodel' | 'nhmodel') {
  session.setModel(model)
  restart()
}

export const centreInUse = (): Centre => serviceCentre.get() ?? 'en'
/** The user's session at a centre; undefined if they have never signed in there. */
export const sessionAt = (centre: Centre) => centreSessions[centre].get()

export function switchCentre(centre: Centre) {
  const token = sessionAt(centre)
  if (!token || centre === centreInUse()) return
  forgetProject()
  serviceCentre.set(centre)
  session.setToken(token) // eslint-disable-line no-restricted-syntax -- the same user
  restart()
}

/** Loads the texts of a language. False if that fails; the user has been told. */
export const fetchLanguage = (code: string) =>
  switchLang(code).then(
    () => true,
    () => {
      toast(t('common.noAnswer'))
      return false
    },
  )
export async function switchLanguage(code: string) {
  if (await fetchLanguage(code)) restart()
}

export function switchTheme(name: ThemeName) {
  setTheme(name)
  restart()
}
