import { queryOptions } from '@tanstack/react-query'
import { path, read, readList, write } from '@/core/api/request'
import type { PayoutType, Withdrawal } from '../../work/earnings/earnings-records'

/** The kinds of account that are bound on the channel's own page. */
export type PayoutChannel = Exclude<PayoutType, 'bank_card'>

export type PayoutAuthConfig = Partial<
  Record<PayoutChannel, { configured?: boolean; missing?: string[] }>
>

export const withdrawals = queryOptions({
  queryKey: ['caregiver-withdraws'],
  queryFn: () => readList<Withdrawal>('/api/v1/caregiver/withdraws'),
})

export const makeDefaultAccount = (id: number) =>
  write(path`/api/v1/caregiver/payout-accounts/${id}/default`, { method: 'PUT' })

export const unbindAccount = (id: number) =>
  write(path`/api/v1/caregiver/payout-accounts/${id}`, { method: 'DELETE' })

export const readAuthConfig = () => read<PayoutAuthConfig>('/api/v1/caregiver/payout-auth/config')

export const readAuthorizeUrl = async (channel: PayoutChannel) =>
  (await read<{ url?: unknown }>(path`/api/v1/caregiver/payout-auth/${channel}/authorize-url`)).url
