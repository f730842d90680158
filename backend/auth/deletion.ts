import { Refusal } from '../core/answer'
import { accounts, endOtherSessions } from '../core/auth'
import { textField } from '../core/body'
import { DAY, MINUTE } from '../core/clock'
import type { Area } from '../core/platform'
import { askToDelete, restore } from './deleted-accounts'
import { appRole, phoneField } from './fields'
import { logInOnce } from './log-in'
import { refuseWithOpenBusiness } from './open-business'
import { spendSmsCode } from './sms-codes'

/** The app tells its user of the deletion before it logs out: until then its polls must pass. */
const LOGOUT_WITHIN = 5 * MINUTE

/** Accounts are deleted on request, and restored on request for some days. */
export const deletion: Area = {
  name: 'deletion',
  routes(api) {
    for (const role of ['family', 'caregiver'] as const) {
      api.post(`/api/v1/${role}/account/deactivate`, role, (call) => {
        const { db, now, caller, body, request } = call
        if (body.confirm !== '确认注销') throw new Refusal(400, 'NOT_CONFIRMED', '请确认注销')
        refuseWithOpenBusiness(call, caller)
        const { deletedAt } = askToDelete(db, caller, now)
        endOtherSessions(db, caller.id, request, deletedAt! + LOGOUT_WITHIN)
        return { ok: true }
      })
    }

    api.post('/api/v1/auth/reactivate', 'public', (call) =>
      logInOnce(call, () => {
        const { db, now, body } = call
        const role = appRole(body.role)
        const phone = phoneField(body)
        if (body.confirm !== '确认恢复') throw new Refusal(400, 'NOT_CONFIRMED', '请确认恢复')
        const code = textField(body, 'code')
        const refusal = spendSmsCode(db, { phone, scene: 'login', code, now })
        if (refusal) return refusal.answer

        const account = db(accounts).find({ role, phone })
        if (account?.deletedAt === undefined) {
          throw new Refusal(400, 'NOT_DELETED', '该手机号没有待恢复的账号，请直接登录')
        }
        return { account: restore(db, account) }
      }),
    )
  },
  seedsAfter: ['login'],
  seed(db, { now }) {
    const profile = { nickname: '小田', realName: '田雨', idVerified: true }
    const account = db(accounts).insert({ role: 'family', phone: '13800000003', profile })
    askToDelete(db, account, now - 2 * DAY)
  },
}
