import { queryOptions } from '@tanstack/react-query'
import { answered, api } from '@/core/api/api'
import { safeArray, safeCall } from '@/core/format/safe'
import type { CaregiverEarnings, PayoutAccount, PayoutType, WithdrawRule } from './earnings-records'

const PAYOUT_ACCOUNTS = '/api/v1/caregiver/payout-accounts'

/** Where the rule is not known, the server's refusal tells of it. */
const ANYTIME: WithdrawRule = {
  mode: 'anytime',
  days: [],
  canWithdrawToday: true,
  nextAvailableDate: null,
}

export const withdrawRule = queryOptions({
  queryKey: ['withdraw-rule'],
  queryFn: () => safeCall(() => api<WithdrawRule>('/api/v1/caregiver/withdraw-rule'), ANYTIME),
})

/** The rule is read after each answer, which does not wait for it. */
export const caregiverEarnings = queryOptions({
  queryKey: ['caregiver-earnings'],
  async queryFn({ client }): Promise<CaregiverEarnings> {
    const answer = answered(await api<CaregiverEarnings | null>('/api/v1/caregiver/earnings'))
    void client.prefetchQuery(withdrawRule)
    return answer
  },
})

export const readPayoutAccounts = async () =>
  safeArray<PayoutAccount>(answered(await api<object | null>(PAYOUT_ACCOUNTS)))

/** A page that a public network answers with in the server's place has created nothing. */
async function create(path: string, body: object) {
  return answered(await api<{ id?: number } | null>(path, { method: 'POST', body })).id
}

export const bindPayoutAccount = (body: {
  type: PayoutType
  label: string
  accountNo: string
  bankName?: string
  isDefault: boolean
}) => create(PAYOUT_ACCOUNTS, body)

export const askToWithdraw = (body: {
  accountId: number
  amount: number
  idempotencyKey: string
}) => create('/api/v1/caregiver/withdraws', body)
