import { computed, ref } from 'vue'
import { isDomestic } from '@/config/build'
import type { TextKey } from '@/locale'
import { isEmail, isMobile } from './accountRules'

/** What is wrong with an account, if anything: a mobile number in the domestic build, an e-mail address elsewhere. */
export function accountFault(text: string): TextKey | undefined {
  if (!text.trim()) return isDomestic ? 'page.login.validPhone' : 'page.login.validEmail'
  if ((isDomestic ? isMobile : isEmail)(text)) return undefined
  return isDomestic ? 'page.login.validCorrectPhone' : 'page.login.validCorrectEmail'
}

/**
 * The account of a form and what the form tells about itself. Nobody is corrected while typing: a wrong account is
 * told once its field was left, anything missing once the user tried to go on.
 */
export function useAccount(missing: () => TextKey | undefined = () => undefined) {
  const account = ref('')
  const left = ref(false)
  const tried = ref(false)
  const wrong = computed(() => (tried.value || (left.value && !!account.value)) && !!accountFault(account.value))
  const ready = computed(() => !accountFault(account.value) && !missing())
  const fault = computed(() => (wrong.value ? accountFault(account.value) : tried.value ? missing() : undefined))
  /** the user wants to go on; tells whether they can */
  function complete(): boolean {
    tried.value = !ready.value
    return ready.value
  }
  return { account, left, wrong, ready, fault, complete }
}
