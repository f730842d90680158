import type { TravelMode } from '@/core/status/travel-mode'
import type { SpecSelections } from '@/domain/catalog/catalog-item'
import type { ServiceOrder } from '@/domain/orders/service-order'
import type { ShownAgreements } from './booking-agreements'

/** What places a care order. */
export interface ServiceOrderRequest {
  itemIds: number[]
  /** The first of `elderIds`. */
  elderId: number | null
  elderIds: number[]
  addressId: number
  scheduledDate: string
  scheduledTime: string
  elderCount: number
  caregiverCount: number
  agreedAgreement: boolean
  agreedMedical: boolean
  orderMode: NonNullable<ServiceOrder['order_mode']>
  elderCondition: string
  tools: { name: string; selfProvided: boolean }[]
  festivalNote?: string
  /** The total that the family has seen. */
  clientTotal?: number
  shownAgreements?: ShownAgreements
  travelMode: TravelMode
  regionId?: number
  cityId?: number
  specSelections: SpecSelections
  medicalOrder?: Partial<MedicalOrder>
  providerOrgId?: number
  providerRegionId?: number
}

/** What a doctor has ordered, as far as the family knows it. */
export interface MedicalOrder {
  orderNo: string
  doctorName: string
  hospitalName: string
  issuedAt: string
  /** The key of its picture. */
  photo: string
}
