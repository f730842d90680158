import { readListed } from '@/core/api/request'
import type { ServicePackage } from '@/domain/catalog/service-package'
import type { ShownAgreements } from '../checkout/booking-agreements'
import { placeOrder } from '../place-order'

interface PackagesAnswer {
  list?: ServicePackage[]
  cityStatus?: string
}

/** The packages that a city sells; without a city, those that are sold anywhere. */
export const cityPackages = (cityId: number | null) => ({
  queryKey: ['catalog', 'packages', cityId],
  queryFn: async () => {
    const answer = await readListed<PackagesAnswer>('/api/v1/catalog/packages', {
      query: { cityId },
    })
    return { list: answer.list ?? [], isNotOpen: answer.cityStatus === 'not_open' }
  },
})

export interface PackageOrderRequest {
  packageId: number
  elderId: number
  addressId: number
  /** The day of the first visit; the server plans the others. */
  firstDate: string
  firstTime: string
  elderCondition: string
  agreedAgreement: boolean
  agreedMedical: boolean
  mode: 'single' | 'monthly'
  /** The total that the family has seen. */
  clientTotal: number
  shownAgreements?: ShownAgreements
}

export const placePackageOrder = (body: PackageOrderRequest) =>
  placeOrder('/api/v1/orders/package', body)
