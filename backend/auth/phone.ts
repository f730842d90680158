import { COOLING_OFF_DAYS } from '@/core/limits'
import type { AppRole } from '@/core/logins/saved-logins'
import { Refusal } from '../core/answer'
import { type Account, accounts } from '../core/auth'
import { textField } from '../core/body'
import { MINUTE } from '../core/clock'
import { maskedPhone } from '../core/masks'
import type { Area } from '../core/platform'
import { collection, type Db, type Row } from '../core/store'
import { recogniseHousekeeper } from '../housekeeping/providers/her-account'
import { phoneField } from './fields'
import { spendSmsCode } from './sms-codes'

/**
 * The used code of an old number that came with a wrong one for the new number, under the
 * account's id: with the next try it counts once more.
 */
interface ProvenPhone extends Row {
  code: string
  until: number
}

const provenPhones = collection<ProvenPhone>('proven_phones')

const PROVEN_MS = 5 * MINUTE

const roles = ['family', 'caregiver'] as const satisfies AppRole[]

/** The phone number of an account: one account of each role may have it. */
export const phone: Area = {
  name: 'phone',
  routes(api) {
    api.get('/api/v1/auth/phone-status', roles, ({ caller }) => ({
      bound: caller.phone !== undefined,
      phoneMasked: caller.phone && maskedPhone(caller.phone),
    }))

    api.post('/api/v1/auth/bind-phone', roles, ({ db, now, caller, body }) => {
      if (caller.phone) throw new Refusal(409, 'PHONE_BOUND', '该账号已绑定手机号，请使用换绑')
      const phone = phoneField(body)
      const code = textField(body, 'code')
      const refusal = spendSmsCode(db, { phone, scene: 'bind', code, now })
      if (refusal) return refusal.answer
      return givePhone(db, caller, phone)
    })

    api.post('/api/v1/auth/change-phone', roles, ({ db, now, caller, body }) => {
      const oldPhone = phoneField(body, 'oldPhone')
      const newPhone = phoneField(body, 'newPhone')
      const oldCode = textField(body, 'oldCode')
      const newCode = textField(body, 'newCode')
      if (oldPhone !== caller.phone) {
        throw new Refusal(400, 'OLD_PHONE_WRONG', '旧手机号与当前绑定的手机号不一致')
      }
      if (oldPhone === newPhone) throw new Refusal(400, 'SAME_PHONE', '新手机号不能与旧手机号相同')

      const proven = db(provenPhones).get(caller.id)
      if (proven?.code !== oldCode || proven.until <= now) {
        const sent = { phone: oldPhone, scene: 'change_old', code: oldCode, now } as const
        const refusal = spendSmsCode(db, sent)
        if (refusal)
          return new Refusal(400, 'OLD_CODE_INVALID', `旧手机号：${refusal.message}`).answer
        db(provenPhones).put({ id: caller.id, code: oldCode, until: now + PROVEN_MS })
      }
      const refusal = spendSmsCode(db, { phone: newPhone, scene: 'change_new', code: newCode, now })
      if (refusal)
        return new Refusal(400, 'NEW_CODE_INVALID', `新手机号：${refusal.message}`).answer
      db(provenPhones).remove(caller.id)
      return givePhone(db, caller, newPhone)
    })
  },
}

export function givePhone(db: Db, { id, role }: Account, phone: string) {
  if (db(accounts).find({ role, phone })) {
    // A login with a number that is new here makes an account: she may have tried hers before this.
    const text = `该手机号已绑定其他账号。如是您刚用该号码登录时新建的账号，可登录后注销，${COOLING_OFF_DAYS} 天后再换绑`
    throw new Refusal(409, 'PHONE_TAKEN', text)
  }
  recogniseHousekeeper(db, db(accounts).update(id, { phone }))
  return { ok: true, phoneMasked: maskedPhone(phone) }
}
