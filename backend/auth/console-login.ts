import { Refusal } from '../core/answer'
import { accounts } from '../core/auth'
import { textField } from '../core/body'
import type { Area } from '../core/platform'
import { phoneField } from './fields'
import { checkOrKeepIdentity } from './identity'
import { logInOnce } from './log-in'
import { spendSmsCode } from './sms-codes'

export const consoleLogin: Area = {
  name: 'console-login',
  routes(api) {
    api.post('/api/v1/auth/admin-sms-login', 'public', (call) =>
      logInOnce(call, () => {
        const { db, now, body } = call
        const phone = phoneField(body)
        const code = textField(body, 'code')
        const refusal = spendSmsCode(db, { phone, scene: 'admin', code, now })
        if (refusal) return refusal.answer
        const account = db(accounts).find({ role: 'admin', phone })
        if (!account) throw new Refusal(400, 'NO_CONSOLE_ACCOUNT', '该手机号未绑定管理账号')
        // Returned, so that a code allows one guess.
        return checkOrKeepIdentity(db, account, body)?.answer ?? { account }
      }),
    )
  },
}
