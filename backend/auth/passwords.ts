import { randomBytes, scryptSync, timingSafeEqual } from 'node:crypto'

/** The salt and the hash, both of fixed length. */
export function hashPassword(password: string): string {
  const salt = randomBytes(16)
  return Buffer.concat([salt, scryptSync(password, salt, 32)]).toString('base64url')
}

export function isPassword(password: string, stored: string): boolean {
  const bytes = Buffer.from(stored, 'base64url')
  return timingSafeEqual(scryptSync(password, bytes.subarray(0, 16), 32), bytes.subarray(16))
}
