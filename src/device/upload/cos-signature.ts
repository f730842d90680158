import { hmac } from '@noble/hashes/hmac.js'
import { sha1 } from '@noble/hashes/legacy.js'
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'
import { serverNow } from '@/core/api/server-clock'

export type CosCredentials = { tmpSecretId: string; tmpSecretKey: string; sessionToken: string }

const SIGNATURE_LIFE = 600

/** The "Authorization" of a write of the object `key` at the storage service. */
export function buildAuthorization(
  { tmpSecretId, tmpSecretKey, sessionToken }: CosCredentials,
  host: string,
  key: string,
): string {
  const start = Math.floor(serverNow() / 1000)
  const keyTime = `${start};${start + SIGNATURE_LIFE}`
  const signature = cosSignature(tmpSecretKey, keyTime, 'put', `/${key}`, [
    ['host', host],
    ['x-cos-security-token', sessionToken],
  ])
  return [
    'q-sign-algorithm=sha1',
    `q-ak=${encode(tmpSecretId)}`,
    `q-sign-time=${keyTime}`,
    `q-key-time=${keyTime}`,
    'q-header-list=host;x-cos-security-token',
    'q-url-param-list=',
    `q-signature=${signature}`,
  ].join('&')
}

/**
 * Signs a request. `headers` are those that the signature covers, in lower case and ordered by
 * name.
 */
export function cosSignature(
  secretKey: string,
  keyTime: string,
  method: string,
  path: string,
  headers: [name: string, value: string][],
): string {
  const list = headers.map(([name, value]) => `${name}=${encode(value)}`).join('&')
  const request = bytesToHex(sha1(utf8ToBytes(`${method}\n${path}\n\n${list}\n`)))
  return hmacHex(hmacHex(secretKey, keyTime), `sha1\n${keyTime}\n${request}\n`)
}

const hmacHex = (key: string, text: string) =>
  bytesToHex(hmac(sha1, utf8ToBytes(key), utf8ToBytes(text)))

const encode = (text: string) =>
  encodeURIComponent(text).replace(
    /[!'()*]/g,
    (mark) => `%${mark.charCodeAt(0).toString(16).toUpperCase()}`,
  )
