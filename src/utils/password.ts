import { DES } from 'des.js'

/** How passwords travel: domestic centres take DES with its key beside it, the others RSA. */

const utf8 = (text: string) => [...new TextEncoder().encode(text)]
const base64 = (bytes: Iterable<number>) => btoa(String.fromCharCode(...bytes))
const toNumber = (bytes: Iterable<number>) =>
  BigInt(`0x${[...bytes].map((b) => b.toString(16).padStart(2, '0')).join('')}`)

/** Six capital letters, each as likely as the others. */
function getDESKey(): string {
  const letters: string[] = []
  while (letters.length < 6) {
    const [byte = 255] = crypto.getRandomValues(new Uint8Array(1))
    if (byte < 26 * 9) letters.push(String.fromCharCode(65 + (byte % 26)))
  }
  return letters.join('')
}

/** DES in ECB mode with PKCS#7 padding. */
export function encryptByDES(text: string, key: string): string {
  if (!text) return ''
  const cipher = DES.create({ type: 'encrypt', key: [...utf8(key), ...new Array<number>(8).fill(0)].slice(0, 8) })
  return base64([...cipher.update(utf8(text)), ...cipher.final()])
}

export function getDESPasswordAndKey(password: string) {
  const key = getDESKey()
  return { key, password: encryptByDES(password, key) }
}

/** Modulus and exponent: the only two integers of a public key in DER form. */
function readKey(key: string): [modulus: bigint, exponent: bigint] {
  const der = Uint8Array.from(atob(key), (char) => char.charCodeAt(0))
  const numbers: bigint[] = []
  const walk = (at: number, end: number) => {
    while (at < end) {
      const tag = der[at++]
      let length = der[at++]!
      if (length & 0x80) {
        let digits = length & 0x7f
        for (length = 0; digits > 0; digits--) length = length * 256 + der[at++]!
      }
      if (tag === 0x30) walk(at, at + length)
      else if (tag === 0x03) walk(at + 1, at + length)
      else if (tag === 0x02) numbers.push(toNumber(der.subarray(at, at + length)))
      at += length
    }
  }
  walk(0, der.length)
  return [numbers[0]!, numbers[1]!]
}

/**
 * RSA with PKCS#1 v1.5 padding. The browser's own cryptography does not offer it, and is missing on plain http.
 * `password` is false when the text is too long for the key.
 */
export function getPasswordByRSA(password: string, publicKey: string): { mode: 'RSA'; password: string | false } {
  const [modulus, exponent] = readKey(publicKey)
  const size = Math.ceil(modulus.toString(16).length / 2)
  const message = utf8(password)
  if (message.length > size - 11) return { mode: 'RSA', password: false }

  const block = new Uint8Array(size)
  block[1] = 2
  for (let at = 2; at < size - message.length - 1; at++)
    while (!block[at]) crypto.getRandomValues(block.subarray(at, at + 1))
  block.set(message, size - message.length)

  let result = 1n
  let power = toNumber(block)
  for (let bits = exponent; bits; bits >>= 1n) {
    if (bits & 1n) result = (result * power) % modulus
    power = (power * power) % modulus
  }
  const digits = result.toString(16).padStart(size * 2, '0')
  return { mode: 'RSA', password: base64(digits.match(/../g)!.map((pair) => parseInt(pair, 16))) }
}
