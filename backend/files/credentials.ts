import { createHash, createHmac, randomUUID } from 'node:crypto'
import { Refusal } from '../core/answer'
import { MINUTE } from '../core/clock'
import { isSame, seal } from './secret'

const LIFETIME = 30 * MINUTE

/** Temporary credentials for writing into the storage. Their id names the account and the end. */
export function issueCredentials(accountId: number, now: number) {
  const tmpSecretId = `${accountId}.${now + LIFETIME}.${randomUUID()}`
  return { tmpSecretId, ...secretsOf(tmpSecretId) }
}

const secretsOf = (secretId: string) => ({
  tmpSecretKey: seal('key', secretId),
  sessionToken: seal('token', secretId),
})

/** The account that signed a write of the object `key`; refuses one that is forged or late. */
export function signerOf(request: Request, key: string, now: number): number {
  const { headers, method, url } = request
  const signed = new URLSearchParams(headers.get('authorization') ?? '')
  const secretId = signed.get('q-ak') ?? ''
  const keyTime = signed.get('q-key-time') ?? ''
  const { tmpSecretKey, sessionToken } = secretsOf(secretId)
  const signature = cosSignature({
    secretKey: tmpSecretKey,
    keyTime,
    method,
    path: `/${key}`,
    headers: [
      ['host', new URL(url).host],
      ['x-cos-security-token', sessionToken],
    ],
  })
  if (
    signed.get('q-header-list') !== 'host;x-cos-security-token' ||
    !isSame(headers.get('x-cos-security-token'), sessionToken) ||
    !isSame(signed.get('q-signature'), signature)
  ) {
    throw new Refusal(403, 'SignatureDoesNotMatch', '签名不正确')
  }
  const [accountId, expiresAt] = secretId.split('.').map(Number)
  const signatureEnd = Number(keyTime.split(';')[1]) * 1000
  if (!accountId || !(now < Math.min(Number(expiresAt), signatureEnd))) {
    throw new Refusal(403, 'ExpiredToken', 'Request has expired')
  }
  return accountId
}

interface Signed {
  secretKey: string
  keyTime: string
  method: string
  path: string
  /** The signed headers, ordered by name. */
  headers: [name: string, value: string][]
}

/** The request signature "sha1" of the storage service. */
export function cosSignature({ secretKey, keyTime, method, path, headers }: Signed): string {
  const hmac = (key: string, text: string) => createHmac('sha1', key).update(text).digest('hex')
  const list = headers.map(([name, value]) => `${name}=${encodeURIComponent(value)}`).join('&')
  const request = `${method.toLowerCase()}\n${path}\n\n${list}\n`
  const digest = createHash('sha1').update(request).digest('hex')
  return hmac(hmac(secretKey, keyTime), `sha1\n${keyTime}\n${digest}\n`)
}
