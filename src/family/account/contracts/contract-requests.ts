import { queryOptions } from '@tanstack/react-query'
import { readList } from '@/core/api/request'
import type { ServiceOrder } from '@/domain/orders/service-order'

export interface ContractArchiveEntry {
  name: string
  version?: string
  signedAt?: string
  /** The order that the contract belongs to; none for what was agreed to at login. */
  order?: Pick<ServiceOrder, 'id' | 'order_no'>
}

type Signed = { name: string; versionNo?: string; signedAt?: string }

export const platformContracts = queryOptions({
  queryKey: ['platform-contracts'],
  async queryFn(): Promise<ContractArchiveEntry[]> {
    const signed = await readList<Signed>('/api/v1/agreements/signed', { at: 'list' })
    return signed.map(({ name, versionNo, signedAt }) => ({ name, version: versionNo, signedAt }))
  },
})

export const orderContracts = queryOptions({
  queryKey: ['order-contracts'],
  async queryFn(): Promise<ContractArchiveEntry[]> {
    const query = { status: 'all' }
    const orders = await readList<ServiceOrder>('/api/v1/orders', { query, at: 'list' })
    return orders.flatMap((order) =>
      [
        { name: '居家养老服务电子协议', version: order.agreement_version },
        { name: '医疗护理专项知情同意书', version: order.medical_agreement_version },
      ]
        .filter(({ version }) => version)
        .map((agreement) => ({ ...agreement, signedAt: order.created_at, order })),
    )
  },
})
