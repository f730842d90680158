import { useState } from 'react'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { useSafeSearchParams } from '@/core/router/safe-router'
import { useCurrentCity } from '@/device/city/current-city'
import { familyAddresses } from '@/family/account/addresses/address-requests'
import { familyElders } from '@/family/account/elders/elder-requests'
import { catalogItems, medicalSwitch } from '@/family/catalog/catalog-requests'
import { useAuth } from '@/session/auth-context'
import { estimateOf, isUnderMinimum, minimumOf } from './amounts'
import { bookingAgreements } from './booking-agreements'
import { type BookingForm, settled, startForm } from './booking-form'
import { catalogCategories, tradeRules, travelFees, travelSwitch } from './booking-requests'
import { type BookingParams, readBookingRoute } from './booking-route'
import { careNeedsOf } from './care-needs'
import { dishRemark } from './dish-remark'
import { pickerOf } from './picker-rules'
import { travelModeOf } from './travel-mode'
import { useBookingPlace } from './use-booking-place'
import { useQuote } from './use-quote'

/** The booking as it stands: what was chosen, what there is to choose from, and what it costs. */
export function useBooking() {
  const params = useSafeSearchParams<BookingParams>()
  const [route] = useState(() => readBookingRoute(params))
  const [chosen, setForm] = useState(() => startForm(route))
  const change = (changes: Partial<BookingForm>) => setForm((last) => ({ ...last, ...changes }))

  const { token, isLoading } = useAuth()
  const isLoggedIn = token !== null
  const elderQuery = useScreenQuery({ ...familyElders, enabled: isLoggedIn })
  const addressQuery = useScreenQuery({ ...familyAddresses, enabled: isLoggedIn })
  const [elders, addresses] = [elderQuery.data, addressQuery.data]
  const place = useBookingPlace(addresses?.find(({ id }) => id === chosen.addressId))
  const catalogQuery = useScreenQuery(catalogItems(place))
  // While another city's prices are on their way, and when they do not come, these stay.
  const catalog = useLastKnown(catalogQuery.data)
  const { data: categories = [] } = useScreenQuery(catalogCategories)
  const { data: agreements } = useScreenQuery(bookingAgreements)
  const { data: rules } = useScreenQuery(tradeRules)
  const { data: isMedicalOn = true } = useScreenQuery(medicalSwitch)
  const { city, realCityUnauthorized } = useCurrentCity()

  const items = catalog?.list ?? []
  const currentAreaId = city?.area_id
  const form = settled(chosen, { categories, items, elders, addresses, currentAreaId })
  if (form !== chosen) setForm(form)

  const { data: isTravelPaid = true } = useScreenQuery(travelSwitch)
  const { data: fees } = useScreenQuery({
    ...travelFees(form.addressId),
    enabled: isLoggedIn && form.addressId !== null,
  })

  const { quote, isAwaited, askAgain } = useQuote(
    {
      itemIds: form.itemIds,
      elderCount: form.elderIds.length,
      caregiverCount: form.caregiverCount,
      scheduledDate: form.scheduledDate,
      scheduledTime: form.scheduledTime,
      cityId: place.cityId ?? undefined,
      regionId: place.regionId ?? undefined,
      specSelections: form.specSelections,
    },
    ({ caregiverCount }) => {
      if (Number.isFinite(caregiverCount)) change({ caregiverCount })
    },
  )

  const isOnRoute = route.itemIds.some((id) => form.itemIds.includes(id))
  const picker = pickerOf(items, form.itemIds)
  const { selected } = picker
  const estimate = estimateOf(selected, form.elderIds.length)
  const order = {
    quote,
    estimate,
    minimum: minimumOf(rules),
    itemIds: form.itemIds,
    isCatalogLoaded: catalog !== undefined,
  }

  return {
    route,
    form,
    setForm,
    change,
    picker,
    categories,
    elders: elders ?? [],
    addresses: addresses ?? [],
    /** Nobody knows yet whether the family has any. */
    isReadingElders: isLoading || (isLoggedIn && elderQuery.isPending),
    isReadingAddresses: isLoading || (isLoggedIn && addressQuery.isPending),
    catalogQuery,
    agreements,
    needs: careNeedsOf(selected),
    remark: dishRemark(selected, form.specSelections, isOnRoute ? route.remark : ''),
    ...order,
    isUnderMinimum: isUnderMinimum(order),
    isQuoteAwaited: isAwaited,
    askAgain,
    travelMode: travelModeOf(isTravelPaid, fees),
    regionId: place.regionId,
    cityId: place.cityId ?? city?.city_id,
    isCityClosed: realCityUnauthorized,
    isMedicalOn,
  }
}

function useLastKnown<Value>(value: Value | undefined) {
  const [last, setLast] = useState(value)
  if (value !== undefined && value !== last) setLast(value)
  return value ?? last
}

export type Booking = ReturnType<typeof useBooking>
