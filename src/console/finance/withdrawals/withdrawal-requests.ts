import { queryOptions } from '@tanstack/react-query'
import type { Paging } from '@/console/kit'
import { path, read, readList, readListed, write } from '@/core/api/request'
import { serverNow } from '@/core/api/server-clock'
import { createFormDataFile } from '@/device/upload/form-data-file'
import type { MediaCaptureFile } from '@/device/upload/media-upload'
import { type DayRule, storedRule } from './day-rule'
import { startOf, type WithdrawalFilters } from './withdrawal-rules'
import type {
  ApprovalNode,
  BatchOutcome,
  BoardTab,
  ReviewBoard,
  Withdrawal,
  WithdrawalDetail,
  WithdrawalStats,
} from './withdrawal-types'

const WITHDRAWALS = '/api/v1/admin/finance/withdrawals'
const RULE = '/api/v1/admin/finance/withdraw-rule'
const KEY = ['console', 'finance', 'withdrawals']

export const PAYOUT_LIST = `${WITHDRAWALS}/export`

const queryOf = ({ status, cityId, days }: WithdrawalFilters) => ({
  status,
  cityId,
  startAt: startOf(days, serverNow()),
})

// Nothing is kept of other filters: a clerk would decide on old rows while the new ones load.
export const withdrawalList = (filters: WithdrawalFilters) =>
  queryOptions({
    queryKey: [...KEY, 'list', filters],
    queryFn: () => readList<Withdrawal>(WITHDRAWALS, { query: queryOf(filters) }),
    gcTime: 0,
  })

export const withdrawalStats = (filters: WithdrawalFilters) =>
  queryOptions({
    queryKey: [...KEY, 'stats', filters],
    queryFn: () => read<WithdrawalStats>(`${WITHDRAWALS}/stats`, { query: queryOf(filters) }),
    gcTime: 0,
  })

export const reviewBoard = ({ status, ...paging }: { status: BoardTab | '' } & Paging) =>
  queryOptions({
    queryKey: [...KEY, 'board', status, paging],
    queryFn: () =>
      readListed<ReviewBoard>('/api/v1/admin/finance/withdrawal-review', {
        query: { ...paging, status },
      }),
  })

const pathOf = (id: number) => path`${WITHDRAWALS}/${id}`

export const readWithdrawal = (id: number) => read<WithdrawalDetail>(pathOf(id), { needs: 'id' })

export const withdrawalDetail = (id: number) =>
  queryOptions({ queryKey: [...KEY, id], queryFn: () => readWithdrawal(id), gcTime: 0 })

export const approvalNodes = (id: number) =>
  queryOptions({
    queryKey: [...KEY, id, 'approvals'],
    queryFn: () => readList<ApprovalNode>(`${pathOf(id)}/approvals`, { at: 'list' }),
    gcTime: 0,
  })

export type ReviewNode = 'review' | 'rereview' | 'owner-approve'

/** The body of a verdict: with a reason it is a rejection. */
const verdictOf = (reason?: string) => ({ approve: reason === undefined, reason })

/** Approves a withdrawal, or with a reason rejects it. Gives the new status. */
export async function reviewWithdrawal(id: number, node: ReviewNode, reason?: string) {
  type Answer = { status?: string; wd?: { status?: string } }
  const answer = await write<Answer>(`${pathOf(id)}/${node}`, { body: verdictOf(reason) })
  return answer.status ?? answer.wd?.status
}

export const reviewWithdrawals = (ids: number[], reason?: string) =>
  write<BatchOutcome>(`${WITHDRAWALS}/batch-review`, { body: { ids, ...verdictOf(reason) } })

export const markPaid = (id: number, { number, picture }: { number: string; picture: string }) =>
  write(`${pathOf(id)}/mark-paid`, {
    body: { channelOrderNo: number.trim(), transferProofUrl: picture || undefined },
  })

export const markFailed = (id: number, reason: string) =>
  write(`${pathOf(id)}/mark-failed`, { body: { reason } })

export const markReturned = (id: number, reason: string) =>
  write(`${pathOf(id)}/mark-returned`, { body: { reason } })

export const generateVoucher = (id: number) =>
  write<{ url?: string }>(`${pathOf(id)}/generate-voucher`)

const XLSX = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet'

export async function backfillPayouts({ uri, fileName, mimeType }: MediaCaptureFile) {
  const formData = new FormData()
  const file = await createFormDataFile(uri, fileName || 'payout-cert.xlsx', mimeType || XLSX)
  formData.append('file', file)
  return write<BatchOutcome>(`${WITHDRAWALS}/batch-mark-paid`, { formData })
}

export const withdrawRule = queryOptions({
  queryKey: [...KEY, 'rule'],
  queryFn: async () => storedRule(await read(RULE)),
})

export async function saveWithdrawRule(sent: DayRule) {
  const { rule } = await write<{ rule?: Partial<DayRule> }>(RULE, { method: 'PUT', body: sent })
  return storedRule({ mode: rule?.mode, days: rule?.days ?? sent.days })
}
