/*
 * Pins which text key a faulty password gives, undefined meaning accepted, and which account names
 * count as an e-mail address or a mobile number.
 */
import { expect, test } from 'vitest'
import { isEmail, isMobile } from './accountRules'
import { passwordFault } from './passwordRule'

// Four and seventeen characters both fail on length, though `Aa1!` mixes four sorts of character.
test.each([
  ['', 'page.register.pwdEmptyTip'],
  ['Aa1!', 'page.register.validPwdLength'],
  ['Abcdefg1234567890', 'page.register.validPwdLength'],
  ['abcdefg1', 'page.register.validPwdStrength'],
  ['abcdef1’', 'page.register.validPwdStrength'],
  ['abc def1', 'page.register.validPwdStrength'],
  ['abcdef1￥', undefined],
  ['Abcdefg1', undefined],
])('the password %j: %s', (password, fault) => expect(passwordFault(password)).toBe(fault))

test('accounts', () => {
  expect(['a.b-c_1@d-e.com', 'a@b', 'ab.com', `a@b.${'c'.repeat(44)}`].map(isEmail)).toEqual([
    true,
    false,
    false,
    false,
  ])
  // Refused for ten digits, a leading 2, and twelve digits.
  expect(['13800000001', '1380000000', '23800000001', '138000000011'].map(isMobile)).toEqual([
    true,
    false,
    false,
    false,
  ])
})
