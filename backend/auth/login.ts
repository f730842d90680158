import type { Role } from '@/core/logins/saved-logins'
import { Answer, Refusal } from '../core/answer'
import { type Account, accounts, startSession } from '../core/auth'
import { textField } from '../core/body'
import type { Area } from '../core/platform'
import type { Db } from '../core/store'
import { hashPassword, isPassword } from './passwords'
import { SAMPLE_PASSWORD, sampleAccounts } from './sample-accounts'

/** Made once: it is slow on purpose, and tests begin with many a new store. */
const passwordHash = hashPassword(SAMPLE_PASSWORD)

export const login: Area = {
  name: 'login',
  routes(api) {
    const logIn = (db: Db, now: number, password: string, where: Partial<Account>) => {
      const account = db(accounts).find(where)
      if (!account?.passwordHash || !isPassword(password, account.passwordHash)) {
        throw new Refusal(400, 'LOGIN_FAILED', '账号或密码不正确')
      }
      return new Answer(200, startSession(db, account, now), { 'cache-control': 'no-store' })
    }

    for (const role of ['family', 'caregiver'] satisfies Role[]) {
      api.post(`/api/v1/auth/${role}-password-login`, 'public', ({ db, now, body }) =>
        logIn(db, now, textField(body, 'password'), { role, phone: textField(body, 'account') }),
      )
    }

    api.post('/api/v1/auth/admin-login', 'public', ({ db, now, body }) =>
      logIn(db, now, textField(body, 'password'), {
        role: 'admin',
        username: textField(body, 'username'),
      }),
    )
  },
  seed(db, { scenario }) {
    if (scenario !== 'demo') return
    for (const account of sampleAccounts) db(accounts).insert({ ...account, passwordHash })
  },
}
