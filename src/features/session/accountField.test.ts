/*
 * Takes one form through useAccount, each step building on the state left by the last.
 */
import { expect, test } from 'vitest'
import { ref } from 'vue'
import { useAccount } from './accountField'

test('a form corrects nobody while typing, and never refuses without a reason', () => {
  const password = ref('')
  const { account, left, wrong, fault, complete } = useAccount(() =>
    password.value ? undefined : 'page.login.validPwd',
  )
  left.value = true
  expect(fault.value, 'an empty field that was only passed').toBeUndefined()
  // The failed attempt sets tried, so from here even an empty field is told.
  expect(complete()).toBe(false)
  expect(fault.value).toBe('page.login.validEmail')
  account.value = 'marta'
  expect(fault.value).toBe('page.login.validCorrectEmail')
  account.value = 'marta@velacor.example'
  // The account is right now, so the fault comes from the missing password instead.
  expect([fault.value, wrong.value]).toEqual(['page.login.validPwd', false])
  password.value = 'x'
  expect([fault.value, complete()]).toEqual([undefined, true])
})
