import type { PayoutAccount, PayoutType } from '@/caregiver/work/earnings/earnings-records'
import { ownOr404 } from '../../core/answer'
import { choiceField, type Fields, textField } from '../../core/body'
import { maskedAccount } from '../../core/masks'
import { pick } from '../../core/pick'
import type { Secrets } from '../../core/secrets'
import { collection, type Db, type Row } from '../../core/store'

interface PayoutAccountRecord extends Row {
  caregiver_id: number
  type: PayoutType
  label: string
  /** Masked. */
  account_no: string
  /** The whole number, locked: only the list for the bank needs it. */
  locked_no?: string
  bank_name?: string
  is_default: boolean
}

export const payoutAccounts = collection<PayoutAccountRecord>('payout_accounts', ['caregiver_id'])

const TYPES: PayoutType[] = ['alipay', 'wechat', 'bank_card']

export const payoutAccountsOf = (db: Db, caregiver_id: number): PayoutAccount[] =>
  db(payoutAccounts)
    .list({ caregiver_id })
    .map((account) =>
      pick(account, ['id', 'type', 'label', 'account_no', 'bank_name', 'is_default']),
    )

export const maskedNumber = (number: string) => maskedAccount(number).slice(-8)

/** Adds an account. A caregiver who has accounts has exactly one default. */
export function bindPayoutAccount(
  { db, secrets }: { db: Db; secrets: Secrets },
  caregiver_id: number,
  body: Fields,
) {
  const type = choiceField(body.type, TYPES, '请选择提现账户类型')
  const former = db(payoutAccounts).find({ caregiver_id, is_default: true })
  const is_default = !former || body.isDefault === true
  const number = textField(body, 'accountNo').trim()
  if (former && is_default) db(payoutAccounts).update(former.id, { is_default: false })
  return db(payoutAccounts).insert({
    caregiver_id,
    type,
    label: textField(body, 'label').trim().slice(0, 50),
    account_no: maskedNumber(number),
    locked_no: secrets.lock(number),
    bank_name: type === 'bank_card' ? textField(body, 'bankName').trim().slice(0, 50) : undefined,
    is_default,
  })
}

const ownAccount = (db: Db, caregiver_id: number, id: number) =>
  ownOr404(db(payoutAccounts).get(id), (account) => account.caregiver_id === caregiver_id)

export function makeDefault(db: Db, caregiver_id: number, id: number) {
  ownAccount(db, caregiver_id, id)
  for (const account of db(payoutAccounts).list({ caregiver_id })) {
    db(payoutAccounts).update(account.id, { is_default: account.id === id })
  }
}

/** Removes an account. A withdrawal that is under way names it as it was, and goes on. */
export function unbindPayoutAccount(db: Db, caregiver_id: number, id: number) {
  const { is_default } = ownAccount(db, caregiver_id, id)
  db(payoutAccounts).remove(id)
  const next = is_default && db(payoutAccounts).find({ caregiver_id })
  if (next) makeDefault(db, caregiver_id, next.id)
}
