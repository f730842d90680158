import { Refusal } from '../core/answer'
import { accounts, endOtherSessions } from '../core/auth'
import { trimmedText } from '../core/body'
import type { Area } from '../core/platform'
import type { Reader } from '../core/read-body'
import { givePassword } from './guesses'
import { type Proof, readProof } from './password-proof'
import { hashPasswordAside } from './passwords'

export const passwordChange: Area = {
  name: 'password-change',
  routes(api, _blobs, { transact }) {
    // The login pages trim what is typed: a password with blanks at its ends could never log in.
    const prove = readProof(transact, (fields, caller) => ({
      account: `change ${caller!.id}`,
      password: trimmedText(fields.oldPassword),
      find: (db) => db(accounts).get(caller!.id),
    }))
    const readChange: Reader<Proof & { newHash?: string }> = async (request, now, caller) => {
      const { body, fingerprint } = await prove(request, now, caller)
      const password = trimmedText(body.fields.newPassword)
      const isNew = body.provenHash && password.length >= SHORTEST
      const newHash = isNew ? await hashPasswordAside(password) : undefined
      return { body: { ...body, newHash }, fingerprint }
    }
    for (const role of ['family', 'caregiver'] as const) {
      api.post(
        `/api/v1/${role}/change-password`,
        role,
        ({ db, caller, body: { provenHash, newHash }, request }) => {
          if (!caller.passwordHash) {
            const text = '该账号还没有登录密码，请在登录页通过「忘记密码」设置'
            throw new Refusal(400, 'NO_PASSWORD', text)
          }
          if (caller.passwordHash !== provenHash) {
            throw new Refusal(400, 'WRONG_PASSWORD', '旧密码不正确')
          }
          if (!newHash) {
            throw new Refusal(400, 'PASSWORD_TOO_SHORT', `新密码至少 ${SHORTEST} 位`)
          }
          givePassword(db, caller, newHash)
          endOtherSessions(db, caller.id, request)
          return { ok: true }
        },
        readChange,
      )
    }
  },
}

const SHORTEST = 6
