import { accounts } from '../core/auth'
import { HOUR } from '../core/clock'
import type { Scene } from '../core/levers'
import { lastPlaceOf } from '../location/reports'
import { agreementRecords, publishedOf } from './agreement-records'
import { isFor, sign } from './agreements'

const PHONE = 'Mozilla/5.0 (Linux; Android 13; V2227A) Mobile'

/** What the users of both apps have agreed to at their last login. */
export function addSignatures({ db, now }: Scene) {
  const signers = db(accounts)
    .list(({ role }) => role === 'family' || role === 'caregiver')
    .map((account) => ({
      ...account,
      at: now - account.id * 5 * HOUR,
      ip: `198.51.100.${account.id % 250}`,
      ...account.lastLogin,
    }))
    .sort((a, b) => a.at - b.at)
  for (const { id, role, at, ip } of signers) {
    const agent = lastPlaceOf(db, id, 'login')?.texts.userAgent ?? PHONE
    for (const agreement of db(agreementRecords).list(isFor(role))) {
      const version = publishedOf(db, agreement)
      if (version) sign(db, id, version, { at, ip, agent })
    }
  }
}
