import { adjustments } from '../../caregiver/money/books'
import { bindPayoutAccount } from '../../caregiver/money/payout-accounts'
import { withdrawals } from '../../caregiver/money/withdrawal-record'
import {
  askToWithdraw,
  moveWithdrawal,
  type WithdrawalDecision,
} from '../../caregiver/money/withdrawals'
import { caregiverWith } from '../../caregiver/record'
import { DAY, HOUR, localDate, localTime, timeAt } from '../../core/clock'
import type { SecretScene } from '../../core/levers'
import { addTwoMonths } from '../sample-months'

/** How many days ago, how many yuan, and what became of it. */
type Request = [ago: number, amount: number, ...road: WithdrawalDecision[]]

const APPROVED: WithdrawalDecision[] = ['review', 'rereview']
const PAID: WithdrawalDecision[] = [...APPROVED, 'pay']

/** The requests of the two months' caregivers, by their phones. */
const REQUESTS: Record<string, Request[]> = {
  13800000141: [
    [36, 150, ...PAID],
    [22, 120, ...PAID],
    [6, 100, ...APPROVED],
    [1, 80],
  ],
  13800000142: [
    [34, 100, ...PAID],
    [12, 90, ...APPROVED, 'fail'],
    [3, 52_000, ...APPROVED],
  ],
  13800000151: [
    [33, 120, ...PAID],
    [15, 60, 'reject'],
    [5, 88.5, ...APPROVED],
    [1, 66],
  ],
  13800000152: [
    [28, 110, ...PAID],
    [4, 75, ...APPROVED],
    [2, 50, 'review'],
  ],
}

const REASONS: Partial<Record<WithdrawalDecision, string>> = {
  reject: '收款户名与实名信息不一致，请更换账户',
  fail: '银行退回：该卡已挂失',
}

const STAFF: Partial<Record<WithdrawalDecision, string>> = {
  rereview: '何静',
  pay: '金楠',
  fail: '金楠',
}

/** Withdrawals in every state, one of them for the owner. No seed; once only. */
export function addWithdrawals({ db, now, secrets }: SecretScene) {
  addTwoMonths({ db, now })
  if (db(withdrawals).find({ idempotency_key: 'sample-months-0' })) return
  db(adjustments).insert({
    caregiver_id: caregiverWith(db, '13800000142').id,
    amount_cents: 5_200_000,
    remark: '住家照护全年劳务结转',
    admin_name: '钱敏',
    created_at: localTime(now - 8 * DAY),
  })
  for (const [phone, requests] of Object.entries(REQUESTS)) {
    const caregiver_id = caregiverWith(db, phone).id
    const { id: accountId } = bindPayoutAccount({ db, secrets }, caregiver_id, {
      type: 'bank_card',
      label: '工资卡',
      bankName: '建设银行',
      accountNo: `621700000000${phone.slice(-3)}6`,
    })
    for (const [at, [ago, amount, ...road]] of requests.entries()) {
      const askedAt = timeAt(localDate(now - ago * DAY), '08:40')
      const body = { accountId, amount, idempotencyKey: `sample-months-${at}` }
      const { id } = askToWithdraw({ db, now: askedAt }, caregiver_id, body)
      for (const [step, decision] of road.entries()) {
        moveWithdrawal(
          { db, now: askedAt + (2 * step + 1) * HOUR },
          {
            id,
            decision,
            reason: REASONS[decision],
            by: STAFF[decision] ?? '钱敏',
            proof: {
              channel_order_no: `${localDate(askedAt).replaceAll('-', '')}${48_210_000 + id}`,
            },
          },
        )
      }
    }
  }
}
