import { reactive } from 'vue'
import { needed, useChange } from '@/api/change'
import { api } from '@/api/client'

/** The newest version of the privacy policy, and whether the user has accepted it. */
export const newestPolicy = async () => (await api.getProtocolList()).data?.[0]

/** Asks the user to accept the newest version of the privacy policy, if they have not. */
export function useConsent() {
  const { run: accept } = useChange(api.saveLatestVersion, { again: true })
  const state = reactive({
    open: false,
    answer: undefined as ((accepted: boolean) => void) | undefined,
    /**
     * True once it is accepted, false when the user declines. `given`: they have just agreed to it on the sign-in page.
     */
    async ask(policy: ReturnType<typeof newestPolicy>, given: boolean): Promise<boolean> {
      const newest = await policy
      if (!newest) return true
      const ask = { serviceAgreementId: newest.id }
      if (newest.readStatus === 1) {
        // each time that somebody agrees is kept; nobody waits for it, since an earlier time counts
        if (given) api.saveLatestVersion(ask, { quiet: true }).catch(() => undefined)
        return true
      }
      const accepted = given || (await question())
      if (accepted) needed(await accept(ask))
      return accepted
    },
  })
  function question() {
    state.open = true
    return new Promise<boolean>(
      (resolve) =>
        (state.answer = (accepted) => {
          state.open = false
          resolve(accepted)
        }),
    )
  }
  return state
}
export type Consent = ReturnType<typeof useConsent>
