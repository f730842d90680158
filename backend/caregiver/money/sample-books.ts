import { DAY, localDate } from '../../core/clock'
import type { SecretScene } from '../../core/levers'
import { ownerIn } from '../../core/orgs'
import { cityIdOf } from '../standing'
import { adjustments } from './books'
import { bindPayoutAccount } from './payout-accounts'
import { withdrawals } from './withdrawal-record'

/** An opening balance and one payout, beside what the sample orders have earned. */
export function seedBooks({ db, now, secrets }: SecretScene, caregiver_id: number) {
  const at = (ago: number, time: string) => `${localDate(now - ago * DAY)}T${time}:00+08:00`

  db(adjustments).insert({
    caregiver_id,
    amount_cents: 64_350,
    remark: '线下服务期间的收入结转',
    admin_name: '钱敏',
    created_at: at(33, '10:42'),
  })

  const card = bindPayoutAccount({ db, secrets }, caregiver_id, {
    type: 'bank_card',
    label: '工资卡',
    bankName: '工商银行成都锦江支行',
    accountNo: '6222000000000003386',
  })
  bindPayoutAccount({ db, secrets }, caregiver_id, {
    type: 'alipay',
    label: '我的支付宝',
    accountNo: '13800000101',
  })

  const toCard = {
    caregiver_id,
    ...ownerIn(db, cityIdOf(db, caregiver_id)),
    amount_cents: 40_000,
    account_id: card.id,
    account_type: card.type,
    account_label: card.label,
    account_bank_name: card.bank_name,
    account_no_masked: card.account_no,
    account_no_locked: card.locked_no,
  }
  db(withdrawals).insert({
    ...toCard,
    idempotency_key: 'sample-1',
    status: 'rejected',
    reject_reason: '有一笔订单的售后正在核实，请明天再申请',
    created_at: at(26, '19:30'),
    handled_at: at(25, '09:40'),
    moves: [{ from: 'pending', to: 'rejected', at: at(25, '09:40'), by: '钱敏' }],
  })
  db(withdrawals).insert({
    ...toCard,
    idempotency_key: 'sample-2',
    status: 'approved',
    created_at: at(21, '20:05'),
    handled_at: at(20, '09:25'),
    paid_at: at(20, '15:10'),
    channel_order_no: '9558800215100386',
    moves: [
      { from: 'pending', to: 'pending_rereview', at: at(20, '09:10'), by: '程慧' },
      { from: 'pending_rereview', to: 'approved', at: at(20, '09:25'), by: '钱敏' },
      { from: 'approved', to: 'paid', at: at(20, '15:10'), by: '钱敏' },
    ],
  })
}
