import { api, filled } from '@/core/api/api'
import type { ServicePackage } from '@/domain/catalog/service-package'
import { placeOrder } from '../place-order'

interface PackagesAnswer {
  list?: ServicePackage[]
  cityStatus?: string
}

/** What a city sells as one; without a city, what is sold anywhere. */
export const cityPackages = (cityId: number | null) => ({
  queryKey: ['catalog', 'packages', cityId],
  queryFn: async () => {
    const query = cityId === null ? '' : `?cityId=${cityId}`
    const answer = filled(
      await api<PackagesAnswer | ServicePackage[]>(`/api/v1/catalog/packages${query}`),
    )
    if (Array.isArray(answer)) return { list: answer, isNotOpen: false }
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

export const placePackageOrder = (body: PackageOrderRequest) =>
  placeOrder('/api/v1/orders/package', body)
