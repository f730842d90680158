import { randomBytes, type ScryptOptions, scrypt, scryptSync, timingSafeEqual } from 'node:crypto'
import { promisify } from 'node:util'

// A hash takes 50 ms on purpose. What a stranger can ask for is hashed beside the requests of
// others, before its transaction: the functions that wait.

const SALT_BYTES = 16
const HASH_BYTES = 32

const hashOf = promisify<string, Buffer, number, ScryptOptions, Buffer>(scrypt)

const stored = (salt: Buffer, hash: Buffer) => Buffer.concat([salt, hash]).toString('base64url')

const partsOf = (kept: string) => {
  const bytes = Buffer.from(kept, 'base64url')
  return { salt: bytes.subarray(0, SALT_BYTES), hash: bytes.subarray(SALT_BYTES) }
}

/** The salt and the hash, both of fixed length. */
export function hashPassword(password: string): string {
  const salt = randomBytes(SALT_BYTES)
  return stored(salt, scryptSync(password, salt, HASH_BYTES))
}

export async function hashPasswordAside(password: string) {
  const salt = randomBytes(SALT_BYTES)
  return stored(salt, await hashOf(password, salt, HASH_BYTES, {}))
}

export function isPassword(password: string, kept: string): boolean {
  const { salt, hash } = partsOf(kept)
  return timingSafeEqual(scryptSync(password, salt, HASH_BYTES), hash)
}

/** No password has this hash. */
const NOBODYS = stored(Buffer.alloc(SALT_BYTES), Buffer.alloc(HASH_BYTES))

/** Takes as long for an account that does not exist, or its answer would tell which ones do. */
export async function isPasswordAside(password: string, kept = NOBODYS) {
  const { salt, hash } = partsOf(kept)
  return timingSafeEqual(await hashOf(password, salt, HASH_BYTES, {}), hash)
}
