import { createHash } from 'node:crypto'
import { refuseBanned } from '../caregiver/bars'
import { Answer, Refusal } from '../core/answer'
import { type Account, accounts, startSession } from '../core/auth'
import type { Fields } from '../core/body'
import { MINUTE } from '../core/clock'
import { senderOf } from '../core/sender'
import { collection, type Db, type Row } from '../core/store'
import { recogniseHousekeeper } from '../housekeeping/providers/her-account'
import { refuseDeleted } from './deleted-accounts'

/** Refuses the console accounts that may not log in, by whichever way they come. */
export function refuseBarredLogin({ registerStatus, rejectReason, isDisabled }: Account) {
  if (registerStatus === 'pending') {
    throw new Refusal(403, 'NOT_APPROVED', '入驻申请正在审核中，通过后即可登录')
  }
  if (registerStatus === 'rejected') {
    throw new Refusal(
      403,
      'NOT_APPROVED',
      `入驻申请未通过审核${rejectReason ? `：${rejectReason}` : ''}`,
    )
  }
  if (isDisabled) throw new Refusal(403, 'ACCOUNT_DISABLED', '该账号已停用，请联系管理员')
}

export interface Arrival {
  db: Db
  now: number
  request: Request
}

/** The answer to an account's owner: a new login. */
export function logIn({ db, now, request }: Arrival, account: Account, isNewUser = false): Answer {
  refuseBarredLogin(account)
  refuseBanned(db, account, now)
  refuseDeleted(account)
  if (account.role !== 'admin') {
    const ip = senderOf(request)
    db(accounts).update(account.id, {
      lastLogin: { at: now, ip },
      ...(isNewUser && { registerIp: ip }),
    })
  }
  const { profile, ...login } = startSession(db, account, now)
  const body = { ...login, profile: { ...profile, isNewUser }, isNewUser }
  return new Answer(200, body, { 'cache-control': 'no-store' })
}

/** A new account of one of the phone apps. */
export const register = (
  db: Db,
  who: Pick<Account, 'role' | 'phone' | 'outsideIds' | 'createdAt'>,
  nickname?: string,
): Account => {
  const status = who.role === 'caregiver' ? 'none' : undefined
  const profile = { nickname, status, idVerified: false }
  const account = db(accounts).insert({ ...who, profile })
  recogniseHousekeeper(db, account)
  return account
}

interface CodeLogin extends Row {
  requestHash: string
  accountId: number
  isNewUser: boolean
  at: number
}

const codeLogins = collection<CodeLogin>('code_logins')

/** Longer than the apps lend the key of a login whose answer was lost. */
const REPEATED_WITHIN = 10 * MINUTE

interface Attempt extends Arrival {
  body: Fields
}

/**
 * A login with a code that works once. `prove` uses the code up and finds its account. The repeat
 * of a request whose answer was lost logs in as well: its code would count as used.
 */
export function logInOnce(
  attempt: Attempt,
  prove: () => { account: Account; isNewUser?: boolean } | Answer,
): Answer {
  const { db, now, request, body } = attempt
  for (const { id } of db(codeLogins).list(({ at }) => at <= now - REPEATED_WITHIN)) {
    db(codeLogins).remove(id)
  }
  const key = request.headers.get('idempotency-key')
  const requestHash = createHash('sha256')
    .update(JSON.stringify([key, request.url, body]))
    .digest('base64url')
  const first = key ? db(codeLogins).find({ requestHash }) : undefined
  if (first) return logIn(attempt, db(accounts).get(first.accountId)!, first.isNewUser)

  const proven = prove()
  if (proven instanceof Answer) return proven
  const { account, isNewUser = false } = proven
  const answer = logIn(attempt, account, isNewUser)
  if (key && answer.status === 200) {
    db(codeLogins).insert({ requestHash, accountId: account.id, isNewUser, at: now })
  }
  return answer
}
