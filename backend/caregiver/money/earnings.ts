import type { CaregiverEarnings } from '@/caregiver/work/earnings/earnings-records'
import { accounts } from '../../core/auth'
import type { Area } from '../../core/platform'
import type { Db } from '../../core/store'
import { balanceOf, settlements, withdrawals } from './books'
import { bindPayoutAccount, payoutAccountsOf } from './payout-accounts'
import { seedBooks } from './sample-books'
import { withdrawRule } from './withdraw-rule'
import { askToWithdraw } from './withdrawals'

/** What caregivers have earned, and how they get it. */
export const earnings: Area = {
  name: 'earnings',
  routes(api) {
    api.get('/api/v1/caregiver/earnings', 'caregiver', ({ db, caller }) =>
      earningsOf(db, caller.id),
    )

    api.get('/api/v1/caregiver/withdraw-rule', 'caregiver', ({ db, now }) => withdrawRule(db, now))

    api.get('/api/v1/caregiver/payout-accounts', 'caregiver', ({ db, caller }) =>
      payoutAccountsOf(db, caller.id),
    )

    api.post('/api/v1/caregiver/payout-accounts', 'caregiver', ({ db, caller, body }) => ({
      id: bindPayoutAccount(db, caller.id, body).id,
    }))

    api.post('/api/v1/caregiver/withdraws', 'caregiver', (call) => ({
      id: askToWithdraw(call, call.caller.id, call.body).id,
    }))
  },
  seed(db, { now }) {
    const caregiver = db(accounts).find({ role: 'caregiver', phone: '13800000101' })
    if (caregiver) seedBooks(db, caregiver.id, now)
  },
}

const newestFirst = <Item extends { created_at: string }>(records: Item[]) =>
  records.reverse().sort((a, b) => b.created_at.localeCompare(a.created_at))

function earningsOf(db: Db, caregiver_id: number): CaregiverEarnings {
  const { available, balance, frozen, withdrawn, income } = balanceOf(db, caregiver_id)
  const booked = newestFirst(db(settlements).list({ caregiver_id }))
  const served = booked.filter(({ settle_status }) => settle_status === 'settled')
  const totals = new Map(served.map(({ order_no, total_cents }) => [order_no, total_cents]))
  const asked = newestFirst(db(withdrawals).list({ caregiver_id }))
  return {
    available: available / 100,
    balance: balance / 100,
    frozen: frozen / 100,
    totalWithdrawn: withdrawn / 100,
    totalIncome: income / 100,
    serviceCount: served.length,
    settlements: booked.map((one) => ({
      id: one.id,
      order_no: one.order_no,
      caregiver_amount: one.caregiver_cents / 100,
      travel_fee: one.travel_cents / 100,
      // Beside a reversal too stands what the order has cost.
      order_total: (totals.get(one.order_no) ?? one.total_cents) / 100,
      caregiver_ratio: one.caregiver_ratio,
      created_at: one.created_at,
    })),
    withdrawals: asked.map(({ caregiver_id: _, idempotency_key: _key, amount_cents, ...one }) => ({
      ...one,
      amount: amount_cents / 100,
    })),
  }
}
