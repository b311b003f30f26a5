// @vitest-environment node
import { constants, generateKeyPairSync, privateDecrypt } from 'node:crypto'
import { expect, it } from 'vitest'
import { encryptByDES, getDESPasswordAndKey, getPasswordByRSA } from './password'

it('encrypts by DES as other tools do', () => {
  // printf %s 'hello world' | openssl enc -des-ecb -K 4142434445460000 -a
  expect(encryptByDES('hello world', 'ABCDEF')).toBe('8r0hQnZxtgrlIYEBxmdIwg==')
  expect(encryptByDES('', 'ABCDEF')).toBe('')
  // The key is random, so the result can only be compared by encrypting again with the key
  // returned.
  const { key, password } = getDESPasswordAndKey('秘密')
  expect(key).toMatch(/^[A-Z]{6}$/)
  expect(password).toBe(encryptByDES('秘密', key))
})

it('encrypts by RSA so that the owner of the key can read it', () => {
  const { publicKey, privateKey } = generateKeyPairSync('rsa', { modulusLength: 2048 })
  const key = publicKey.export({ type: 'spki', format: 'der' }).toString('base64')
  const one = getPasswordByRSA('pässword 密', key).password
  // The random filling makes two encryptions of one text differ.
  expect(one).not.toBe(getPasswordByRSA('pässword 密', key).password)

  // Decrypting without removing the padding leaves the whole block, so its layout can be checked.
  const raw = privateDecrypt({ key: privateKey, padding: constants.RSA_NO_PADDING }, Buffer.from(String(one), 'base64'))
  expect([...raw.subarray(0, 2)]).toEqual([0, 2])
  const end = raw.indexOf(0, 2)
  // The filling starts at 2 and must have at least eight bytes, none of them zero, so the first
  // zero stands at 10 or later.
  expect(end).toBeGreaterThanOrEqual(10)
  expect(raw.subarray(end + 1).toString()).toBe('pässword 密')

  // A 2048-bit key has blocks of 256 bytes, of which 11 are reserved: 245 bytes still fit, 246 do
  // not. In base64, 256 bytes take 344 characters.
  expect(getPasswordByRSA('x'.repeat(245), key).password).toHaveLength(344)
  expect(getPasswordByRSA('x'.repeat(246), key).password).toBe(false)
})
