import { reactive } from 'vue'
import { LOOK_LIMIT, needed, useChange } from '@/api/change'
import { api, quietly } from '@/api/client'
import { agreements } from './agreements'

/** the version of the privacy policy that was in force when somebody last ticked that they agree */
let ticked: Promise<string | undefined> | undefined
export function noteTick() {
  ticked = quietly(() => agreements.privacy.ask(), LOOK_LIMIT).then(
    ({ data }) => data?.id,
    () => undefined, // then they are asked once they are signed in
  )
}

/**
 * The newest version of the privacy policy, and whether the user has accepted it. `agreed`: they have just ticked so on
 * the sign-in page, which is told first. A version that has come out since is another one.
 */
export async function newestPolicy(agreed: boolean) {
  const serviceAgreementId = agreed && (await ticked)
  if (serviceAgreementId) await api.saveLatestVersion({ serviceAgreementId }, { quiet: true }).catch(() => undefined)
  return (await api.getProtocolList()).data?.[0]
}

/** Asks the user to accept the newest version of the privacy policy, if they have not. */
export function useConsent() {
  const { run: accept } = useChange(api.saveLatestVersion, { again: true })
  const state = reactive({
    open: false,
    answer: undefined as ((accepted: boolean) => void) | undefined,
    /** True once it is accepted, false when the user declines. */
    async ask(policy: ReturnType<typeof newestPolicy>): Promise<boolean> {
      const newest = await policy
      if (!newest || newest.readStatus === 1) return true
      const accepted = await question()
      if (accepted) needed(await accept({ serviceAgreementId: newest.id }))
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
