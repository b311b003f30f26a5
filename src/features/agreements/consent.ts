import { reactive } from 'vue'
import { api } from '@/api/client'

/** Asks the user to accept the newest version of the privacy policy, if they have not. */
export function useConsent() {
  const state = reactive({
    open: false,
    answer: undefined as ((accepted: boolean) => void) | undefined,
    /** true once it is accepted, false when the user declines */
    async ask(): Promise<boolean> {
      const newest = (await api.getProtocolList()).data?.[0]
      if (!newest || newest.readStatus === 1) return true
      state.open = true
      const accepted = await new Promise<boolean>((resolve) => (state.answer = resolve))
      state.open = false
      if (accepted) await api.saveLatestVersion({ serviceAgreementId: newest.id })
      return accepted
    },
  })
  return state
}
export type Consent = ReturnType<typeof useConsent>
