import type { Role } from '@/core/logins/saved-logins'
import { Refusal } from '../core/answer'
import { type Account, accounts } from '../core/auth'
import { textField } from '../core/body'
import { DAY } from '../core/clock'
import type { Area } from '../core/platform'
import { appRole, phoneField } from './fields'
import { type Arrival, logIn, logInOnce, refuseBarredLogin, register } from './log-in'
import { hashPassword, isPassword } from './passwords'
import { SAMPLE_PASSWORD, sampleAccounts } from './sample-accounts'
import { spendSmsCode } from './sms-codes'

/** The hash of every sample password. It is slow on purpose, and so made once for all stores. */
export const passwordHash = hashPassword(SAMPLE_PASSWORD)

export const login: Area = {
  name: 'login',
  routes(api) {
    // The first login of a number registers it.
    api.post('/api/v1/auth/login', 'public', (call) =>
      logInOnce(call, () => {
        const { db, now, body } = call
        const role = appRole(body.role)
        const phone = phoneField(body)
        const code = textField(body, 'code')
        const refusal = spendSmsCode(db, { phone, scene: 'login', code, now })
        if (refusal) return refusal.answer
        const account = db(accounts).find({ role, phone })
        return account
          ? { account }
          : { account: register(db, { role, phone, createdAt: now }), isNewUser: true }
      }),
    )

    const byPassword = (call: Arrival, password: string, where: Partial<Account>) => {
      const account = call.db(accounts).find(where)
      if (!account?.passwordHash || !isPassword(password, account.passwordHash)) {
        throw new Refusal(400, 'LOGIN_FAILED', '账号或密码不正确')
      }
      if (account.role === 'admin' && !account.allowPassword) {
        refuseBarredLogin(account)
        throw new Refusal(
          403,
          'PASSWORD_LOGIN_OFF',
          '该账号未开启密码登录，请使用手机验证码或扫码登录',
        )
      }
      return logIn(call, account)
    }

    for (const role of ['family', 'caregiver'] satisfies Role[]) {
      api.post(`/api/v1/auth/${role}-password-login`, 'public', (call) =>
        byPassword(call, textField(call.body, 'password'), {
          role,
          phone: textField(call.body, 'account'),
        }),
      )
    }

    api.post('/api/v1/auth/admin-login', 'public', (call) =>
      byPassword(call, textField(call.body, 'password'), {
        role: 'admin',
        username: textField(call.body, 'username'),
      }),
    )
  },
  seed(db, { scenario, now }) {
    if (scenario !== 'demo') return
    const ofConsole = {
      registerStatus: 'approved',
      allowPassword: true,
      createdAt: now - 90 * DAY,
    } as const
    for (const account of sampleAccounts) {
      db(accounts).insert({ ...(account.role === 'admin' && ofConsole), ...account, passwordHash })
    }
  },
}
