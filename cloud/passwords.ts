import { constants, createDecipheriv, privateDecrypt } from 'node:crypto'
import { privateKey } from '../build/local-key'

/** The password in a sign-in form, whichever of the two ways it was protected. */
export function passwordIn(form: { mode?: string; password?: string; key?: string }): string {
  const text = Buffer.from(String(form.password ?? ''), 'base64')
  if (!text.length) return ''
  try {
    return form.mode === 'RSA' ? fromRsa(text) : fromDes(text, String(form.key ?? ''))
  } catch {
    return '' // unreadable counts as wrong
  }
}

function fromRsa(text: Buffer): string {
  // the padding is taken off here: Node refuses to do it
  const block = privateDecrypt({ key: privateKey(), padding: constants.RSA_NO_PADDING }, text)
  const end = block.indexOf(0, 2)
  if (block[0] !== 0 || block[1] !== 2 || end < 10) return ''
  return block.subarray(end + 1).toString('utf8')
}

function fromDes(text: Buffer, key: string): string {
  const eight = Buffer.alloc(8)
  eight.write(key)
  const des = createDecipheriv('des-ede3-ecb', Buffer.concat([eight, eight, eight]), null)
  return Buffer.concat([des.update(text), des.final()]).toString('utf8')
}
