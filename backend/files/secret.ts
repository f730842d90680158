import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto'

// Credentials and signed addresses live for minutes: a restart may end them.
const SECRET = randomBytes(32)

/** Seals some parts: only this backend can write that under a text. */
export const seal = (...parts: (string | number)[]) =>
  createHmac('sha256', SECRET).update(JSON.stringify(parts)).digest('base64url')

export function isSame(given: string | null | undefined, expected: string) {
  const a = Buffer.from(given ?? '')
  const b = Buffer.from(expected)
  return a.length === b.length && timingSafeEqual(a, b)
}
