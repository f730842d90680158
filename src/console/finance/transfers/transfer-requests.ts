import { queryOptions } from '@tanstack/react-query'
import { parseNumber } from '@/console/kit'
import { path, readList, write } from '@/core/api/request'

const TRANSFERS = '/api/v1/admin/finance/transfers'

/** An unpaid order whose family was shown a bank account to pay to. */
export interface AwaitedTransfer {
  id: number
  order_no: string
  created_at: string
  city_name?: string
  due: number
  /** Its hour or its place is gone: it waits for finance alone. */
  is_overdue: boolean
}

export const awaitedTransfers = queryOptions({
  queryKey: ['console', 'finance', 'transfers'],
  queryFn: () => readList<AwaitedTransfer>(TRANSFERS),
})

export const EMPTY_TRANSFER = { orderNo: '', amount: '', reference: '' }

export const bookTransfer = ({ amount, ...form }: typeof EMPTY_TRANSFER) =>
  write<{ isPaid: boolean }>(TRANSFERS, { body: { ...form, amount: parseNumber(amount) } })

export const missTransfer = ({ id }: AwaitedTransfer) =>
  write(path`${TRANSFERS}/${id}/missing`, { body: {} })
