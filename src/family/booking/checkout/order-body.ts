import type { TravelMode } from '@/core/status/travel-mode'
import type { CatalogQuote } from '@/domain/catalog/catalog-quote'
import type { ShownAgreements } from './booking-agreements'
import type { BookingForm } from './booking-form'
import type { BookingRoute } from './booking-route'
import type { CareNeeds } from './care-needs'
import type { MedicalOrder, ServiceOrderRequest } from './order-request'

interface Booking {
  form: BookingForm
  route: BookingRoute
  needs: CareNeeds
  hospital: { providerOrgId?: number }
  quote: CatalogQuote | null
  shownAgreements?: ShownAgreements
  travelMode: TravelMode
  /** How dishes are wanted. */
  remark: string
  cityId: number | null | undefined
  regionId: number | null | undefined
}

/** The request of a booking. Fields without a value are left out. */
export function orderBodyOf(booking: Booking): ServiceOrderRequest {
  const { form, route, needs } = booking
  return {
    itemIds: form.itemIds,
    elderId: form.elderIds[0] ?? null,
    elderIds: form.elderIds,
    addressId: Number(form.addressId),
    scheduledDate: form.scheduledDate,
    scheduledTime: form.scheduledTime,
    elderCount: form.elderIds.length,
    caregiverCount: form.caregiverCount,
    agreedAgreement: form.agreedAgreement,
    agreedMedical: needs.isMedical && form.agreedMedical,
    orderMode: form.orderMode,
    elderCondition: [form.elderCondition.trim(), booking.remark].filter(Boolean).join('\n'),
    tools: needs.tools.map((name) => ({ name, selfProvided: false })),
    festivalNote: (needs.isFestival && form.festivalNote.trim()) || undefined,
    clientTotal: booking.quote?.totalAmount,
    shownAgreements: booking.shownAgreements,
    travelMode: booking.travelMode,
    regionId: booking.regionId || undefined,
    cityId: booking.cityId || undefined,
    specSelections: form.specSelections,
    medicalOrder: needs.needsMedicalOrder ? filledIn(form.medicalOrder) : undefined,
    providerOrgId: booking.hospital.providerOrgId,
    providerRegionId: route.providerRegionId,
  }
}

const filledIn = (order: MedicalOrder): Partial<MedicalOrder> =>
  Object.fromEntries(
    Object.entries(order).flatMap(([name, text]) => (text.trim() ? [[name, text.trim()]] : [])),
  )
