import { queryOptions } from '@tanstack/react-query'
import { path, read, readList, write } from '@/core/api/request'
import type { PayoutType, Withdrawal } from '../../work/earnings/earnings-records'

const ACCOUNTS = '/api/v1/caregiver/payout-accounts'
const CHANNELS = '/api/v1/caregiver/payout-auth'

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
  write(path`${ACCOUNTS}/${id}/default`, { method: 'PUT' })

export const unbindAccount = (id: number) => write(path`${ACCOUNTS}/${id}`, { method: 'DELETE' })

export const readAuthConfig = () => read<PayoutAuthConfig>(`${CHANNELS}/config`)

export const readAuthorizeUrl = async (channel: PayoutChannel) =>
  (await read<{ url?: unknown }>(path`${CHANNELS}/${channel}/authorize-url`)).url
