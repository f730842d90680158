import { createCipheriv, createDecipheriv, createHash, randomBytes } from 'node:crypto'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { Refusal } from './answer'
import { keyFileIn, lostKey, otherKey } from './data-folder'

const MASK = '****'
const IV_BYTES = 12
const TAG_BYTES = 16

export type Secrets = ReturnType<typeof openSecrets>

/**
 * Keeps keys, passwords of outside services and ID numbers unreadable in the store: AES-256-GCM
 * under the setting BACKEND_SECRET_KEY, else under a key that is made once, in a new data folder.
 */
export function openSecrets(dataDir?: string, isNew = true) {
  const key = keyOf(dataDir, isNew)

  function lock(text: string) {
    const iv = randomBytes(IV_BYTES)
    const cipher = createCipheriv('aes-256-gcm', key, iv)
    const content = Buffer.concat([cipher.update(text, 'utf8'), cipher.final()])
    return Buffer.concat([iv, cipher.getAuthTag(), content]).toString('base64url')
  }

  function unlock(locked: string) {
    const bytes = Buffer.from(locked, 'base64url')
    const decipher = createDecipheriv('aes-256-gcm', key, bytes.subarray(0, IV_BYTES))
    decipher.setAuthTag(bytes.subarray(IV_BYTES, IV_BYTES + TAG_BYTES))
    const content = bytes.subarray(IV_BYTES + TAG_BYTES)
    return Buffer.concat([decipher.update(content), decipher.final()]).toString('utf8')
  }

  /** Stops when another key has locked this: each page with a secret would fail. */
  function prove(locked: string) {
    try {
      unlock(locked)
    } catch {
      throw otherKey()
    }
  }

  /** What a form shows of a secret. The end of a short one would be most of it. */
  function echo(locked: string | undefined) {
    if (!locked) return ''
    const text = unlock(locked)
    return MASK + (text.length >= 8 ? text.slice(-4) : '')
  }

  /** What to store when a form comes back: its echo, or nothing, keeps it; an empty text clears it. */
  function revise(locked: string | undefined, sent: unknown) {
    if (sent === undefined || sent === echo(locked)) return locked
    if (typeof sent !== 'string' || sent.includes(MASK)) {
      throw new Refusal(400, 'MASKED_SECRET', '请清空后重新输入完整的密钥')
    }
    return sent.trim() ? lock(sent.trim()) : undefined
  }

  return { lock, unlock, prove, echo, revise }
}

function keyOf(dataDir: string | undefined, isNew: boolean) {
  const setting = process.env.BACKEND_SECRET_KEY
  if (setting) return createHash('sha256').update(setting).digest()
  if (!dataDir) return randomBytes(32)
  const file = keyFileIn(dataDir)
  if (!existsSync(file) && isNew) writeFileSync(file, randomBytes(32), { mode: 0o600 })
  const key = existsSync(file) && readFileSync(file)
  if (!key || key.length === 0) throw lostKey(file)
  return key
}
