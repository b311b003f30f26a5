import type { Tenant, Verification } from '@/api/calls/account'
import type { TextKey } from '@/locale'

const texts: Record<Verification, TextKey> = {
  0: 'page.user.verifyStatus.not',
  1: 'page.user.verified',
  2: 'page.user.verifyStatus.wait',
  3: 'page.user.verifyStatus.fail',
}

/** How the verification of a company is shown. One without a state counts as not verified. */
export function verificationOf(tenant: Tenant | undefined): {
  text: TextKey
  missing: boolean
  look?: 'warn' | 'ok'
} {
  const state = tenant?.authenticationStatus ?? 0
  const missing = state === 0 || state === 3
  return { text: texts[state], missing, look: missing ? 'warn' : state === 1 ? 'ok' : undefined }
}
