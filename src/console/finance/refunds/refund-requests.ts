import { queryOptions } from '@tanstack/react-query'
import { path, read, readList, write } from '@/core/api/request'
import type { Refund } from './refund-types'

const PATH = '/api/v1/admin/finance/refunds'
const KEY = ['console', 'finance', 'refunds']

const pathOf = (id: number) => path`/api/v1/admin/finance/refunds/${id}`

export const refundList = queryOptions({ queryKey: KEY, queryFn: () => readList<Refund>(PATH) })

export const refundDetail = (id: number) =>
  queryOptions({
    queryKey: [...KEY, id],
    queryFn: () => read<Refund>(pathOf(id), { needs: 'id' }),
    gcTime: 0,
  })

export type Verdict = { approve: boolean; rejectReason?: string }

export const reviewRefund = (id: number, verdict: Verdict) =>
  write(`${pathOf(id)}/review`, { body: verdict })

/** Decides refunds one after the other, and counts failures only. Gives the number of successes. */
export async function reviewRefunds(ids: number[], verdict: Verdict) {
  let done = 0
  for (const id of ids) {
    done += await reviewRefund(id, verdict).then(
      () => 1,
      () => 0,
    )
  }
  return done
}

export const refundExport = (status: string) => ({
  path: `${PATH}/export`,
  query: { status },
  name: '晴禾乐居_退款审批.xlsx',
})
