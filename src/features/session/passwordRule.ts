/*
 * Gives the first fault found: empty, wrong length, then too few kinds of characters.
 */
import type { TextKey } from '@/locale'

const CLASSES = [/\d/, /[a-z]/, /[A-Z]/, /[!-/:-@[-`{-~·—‘“”…、。《》【】！（），：；？￥]/]

/** Why a password cannot be taken, or nothing. */
export function passwordFault(password: string): TextKey | undefined {
  if (!password) return 'page.register.pwdEmptyTip'
  if (password.length < 8 || password.length > 16) return 'page.register.validPwdLength'
  // 'abcdefg1' has two classes and fails, 'Abcdefg1' has three and passes.
  if (CLASSES.filter((one) => one.test(password)).length < 3) return 'page.register.validPwdStrength'
  return undefined
}
