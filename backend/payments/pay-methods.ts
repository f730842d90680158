import type { FamilyPayMethod, PayMethodType } from '@/family/orders/pay-method'
import { ownOr404 } from '../core/answer'
import { choiceField, textField } from '../core/body'
import { maskedAccount } from '../core/masks'
import { pick } from '../core/pick'
import type { Area } from '../core/platform'
import { collection, type Db, type Row } from '../core/store'

/** Its number is masked before it is stored: nothing here needs the whole one. */
interface PayMethod extends Row {
  accountId: number
  type: PayMethodType
  label: string
  bank_name?: string
  account_no: string
  is_default: boolean
}

export const payMethods = collection<PayMethod>('pay_methods', ['accountId'])

const PATH = '/api/v1/family/pay-methods'
const TYPES: PayMethodType[] = ['bank_card', 'wechat', 'alipay']

export const savedPayMethods: Area = {
  name: 'pay-methods',
  routes(api) {
    api.get(PATH, 'family', ({ db, caller }): FamilyPayMethod[] =>
      db(payMethods)
        .list({ accountId: caller.id })
        .map((method) =>
          pick(method, ['id', 'type', 'label', 'bank_name', 'account_no', 'is_default']),
        ),
    )

    api.post(PATH, 'family', ({ db, caller, body }) => {
      const type = choiceField(body.type, TYPES, '请选择支付方式类型')
      const bank = type === 'bank_card' ? textField(body, 'bankName').trim() : undefined
      const { id } = db(payMethods).insert({
        accountId: caller.id,
        type,
        label: textField(body, 'label').trim().slice(0, 50),
        bank_name: bank?.slice(0, 50),
        account_no: maskedAccount(textField(body, 'accountNo').trim()),
        is_default: false,
      })
      const hasDefault = db(payMethods).find({ accountId: caller.id, is_default: true })
      if (body.isDefault === true || !hasDefault) makeDefault(db, caller.id, id)
      return { ok: true, id }
    })

    api.post(`${PATH}/:id/default`, 'family', ({ db, caller, params }) => {
      const method = ownOr404(
        db(payMethods).get(Number(params.id)),
        (one) => one.accountId === caller.id,
      )
      makeDefault(db, caller.id, method.id)
      return { ok: true }
    })

    api.delete(`${PATH}/:id`, 'family', ({ db, caller, params }) => {
      const method = ownOr404(
        db(payMethods).get(Number(params.id)),
        (one) => one.accountId === caller.id,
      )
      db(payMethods).remove(method.id)
      const next = db(payMethods).find({ accountId: caller.id })
      if (method.is_default && next) makeDefault(db, caller.id, next.id)
      return { ok: true }
    })
  },
}

function makeDefault(db: Db, accountId: number, id: number) {
  for (const method of db(payMethods).list({ accountId })) {
    db(payMethods).update(method.id, { is_default: method.id === id })
  }
}
