import { api } from '@/core/api/api'
import type { ServicePackage } from '@/family/catalog/service-package'
import type { ServiceOrder } from '@/family/orders/service-order'

interface PackagesAnswer {
  list?: ServicePackage[]
  cityStatus?: string
}

/** What a city sells as one; without a city, what is sold anywhere. */
export const cityPackages = (cityId: number | null) => ({
  queryKey: ['catalog', 'packages', cityId],
  queryFn: async () => {
    const query = cityId === null ? '' : `?cityId=${cityId}`
    const answer = await api<PackagesAnswer | ServicePackage[] | null>(
      `/api/v1/catalog/packages${query}`,
    )
    if (Array.isArray(answer)) return { list: answer, isNotOpen: false }
    if (!answer || 'error' in answer) throw new Error('The answer is no list of packages')
    return { list: answer.list ?? [], isNotOpen: answer.cityStatus === 'not_open' }
  },
})

export interface PackageOrderRequest {
  packageId: number
  elderId: number
  addressId: number
  /** Of the first visit; the server plans the others. */
  firstDate: string
  firstTime: string
  elderCondition: string
  agreedAgreement: boolean
  agreedMedical: boolean
  mode: 'single' | 'monthly'
  /** The total that the family has seen. */
  clientTotal: number
}

/** Sent once: the family decides whether to try again. */
export async function placePackageOrder(body: PackageOrderRequest): Promise<ServiceOrder> {
  const path = '/api/v1/orders/package'
  const order = await api<ServiceOrder>(path, { method: 'POST', body, noRetry: true })
  if (!(Number(order?.id) > 0)) throw new Error('The answer is no order')
  return order
}
