/*
 * Plays the sign-in tick through to the consent question: the version loaded by `noteTick` is
 * saved as accepted, and the policy list then decides whether the user is asked. The mocked calls
 * share `accepted`, which stands for the cloud's memory.
 */
import { expect, it, vi } from 'vitest'
import { api } from '@/api/client'
import { newestPolicy, noteTick, useConsent } from './consent'

it.each([
  ['newest', 'v2', false],
  ['newest but one', 'v1', true],
])('whoever has ticked the %s version (%s) on the sign-in page is asked again: %s', async (_, id, asked) => {
  const accepted = new Set<string>()
  vi.spyOn(api, 'getProtocolDetail').mockResolvedValue({ success: true, data: { id, content: '' } })
  vi.spyOn(api, 'saveLatestVersion').mockImplementation(async (ask) => {
    accepted.add(ask.serviceAgreementId)
    return { success: true }
  })
  vi.spyOn(api, 'getProtocolList').mockImplementation(async () => ({
    success: true,
    data: [{ id: 'v2', title: '', readStatus: accepted.has('v2') ? 1 : 0 }],
  }))
  noteTick()
  const consent = useConsent()
  const policy = newestPolicy(true)
  const goesOn = consent.ask(policy)
  // `consent.ask` began waiting for this promise first, so it has already opened the question, or
  // skipped it, when the test goes on.
  await policy
  expect(consent.open).toBe(asked)
  consent.answer?.(true)
  expect([await goesOn, accepted.has('v2')]).toEqual([true, true])
})
