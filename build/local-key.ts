import { createPublicKey, generateKeyPairSync } from 'node:crypto'
import { existsSync, linkSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'

const FILE = '.local/password-key.pem'

/** The key with which the local cloud reads passwords; each clone makes its own. */
export function privateKey(): string {
  if (!existsSync(FILE)) {
    const { privateKey } = generateKeyPairSync('rsa', { modulusLength: 2048 })
    mkdirSync(dirname(FILE), { recursive: true })
    const draft = `${FILE}.${process.pid}`
    writeFileSync(draft, privateKey.export({ type: 'pkcs8', format: 'pem' }), { mode: 0o600 })
    try {
      linkSync(draft, FILE) // of two processes that start together, the first one's key counts
    } catch {
      // the other was first
    }
    rmSync(draft)
  }
  return readFileSync(FILE, 'utf8')
}

/** Its public half, as the build wants it: one line of Base64. */
export const publicKey = () => createPublicKey(privateKey()).export({ type: 'spki', format: 'der' }).toString('base64')
