import { queryOptions } from '@tanstack/react-query'
import { parseNumber } from '@/console/kit'
import { path, read, write } from '@/core/api/request'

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

export interface TransferList {
  awaited: AwaitedTransfer[]
  /** Whether transfers come to an account of the caller's: whoever has no statement books none. */
  sees_account: boolean
}

export const transferList = queryOptions({
  queryKey: ['console', 'finance', 'transfers'],
  queryFn: () => read<TransferList>(TRANSFERS),
})

export const EMPTY_TRANSFER = { orderNo: '', amount: '', reference: '' }

export const bookTransfer = ({ amount, ...form }: typeof EMPTY_TRANSFER) =>
  write<{ isPaid: boolean }>(TRANSFERS, { body: { ...form, amount: parseNumber(amount) } })

export const missTransfer = ({ id }: AwaitedTransfer) =>
  write(path`${TRANSFERS}/${id}/missing`, { body: {} })
