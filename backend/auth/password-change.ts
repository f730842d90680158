import { Refusal } from '../core/answer'
import { accounts, endOtherSessions } from '../core/auth'
import { trimmedText } from '../core/body'
import type { Area } from '../core/platform'
import { hashPassword, isPassword } from './passwords'

export const passwordChange: Area = {
  name: 'password-change',
  routes(api) {
    for (const role of ['family', 'caregiver'] as const) {
      api.post(`/api/v1/${role}/change-password`, role, ({ db, caller, body, request }) => {
        if (!caller.passwordHash) {
          const text = '该账号还没有登录密码，请在登录页通过「忘记密码」设置'
          throw new Refusal(400, 'NO_PASSWORD', text)
        }
        // The login pages trim what is typed: a password with blanks at its ends could never log in.
        if (!isPassword(trimmedText(body.oldPassword), caller.passwordHash)) {
          throw new Refusal(400, 'WRONG_PASSWORD', '旧密码不正确')
        }
        const password = trimmedText(body.newPassword)
        if (password.length < 6) throw new Refusal(400, 'PASSWORD_TOO_SHORT', '新密码至少 6 位')
        db(accounts).update(caller.id, { passwordHash: hashPassword(password) })
        endOtherSessions(db, caller.id, request)
        return { ok: true }
      })
    }
  },
}
