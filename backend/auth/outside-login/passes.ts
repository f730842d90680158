import { randomBytes } from 'node:crypto'
import type { OAuthChannel } from '@/auth/social/channels'
import type { AppRole } from '@/core/logins/saved-logins'
import { MINUTE } from '../../core/clock'
import { hash } from '../../core/hash'
import { collection, type Db, type Row } from '../../core/store'

/**
 * A ticket opens the authorisation page for a role's login, a caregiver's payouts or a console
 * account's binding; a code stands for who has agreed.
 */
type Purpose = { channel: OAuthChannel } & (
  | { role: AppRole }
  | { payee: number }
  | { adminId: number }
  | { userId: string }
)

/** A pass whose text is known to its holder alone. */
interface Pass extends Row {
  hash: string
  expiresAt: number
  purpose: Purpose
}

const passes = collection<Pass>('outside_passes')

const VALID_MS = 5 * MINUTE

export function givePass(db: Db, now: number, purpose: Purpose): string {
  for (const { id } of db(passes).list(({ expiresAt }) => expiresAt <= now)) db(passes).remove(id)
  const text = randomBytes(24).toString('base64url')
  db(passes).insert({ hash: hash(text), expiresAt: now + VALID_MS, purpose })
  return text
}

/** What a pass is for. Using it up is the caller's: `usePass`. */
export const readPass = (db: Db, now: number, text: string) => find(db, now, text)?.purpose

export function usePass(db: Db, now: number, text: string) {
  const pass = find(db, now, text)
  if (pass) db(passes).remove(pass.id)
  return pass?.purpose
}

function find(db: Db, now: number, text: string) {
  const pass = db(passes).find({ hash: hash(text) })
  return pass && now < pass.expiresAt ? pass : undefined
}
