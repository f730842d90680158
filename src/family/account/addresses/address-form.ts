import { dedupRegionParts, type RegionParts, stripAddressRegionPrefix } from '@/core/format/address'
import type { DivisionNode } from '@/device/places/region-requests'
import type {
  AddressSaveBody,
  ResolvedLocation,
  ServiceAddress,
} from '@/domain/elders/service-address'

export type AddressForm = {
  contactName: string
  contactPhone: string
  detail: string
  /** What a position said of the detail. */
  foundDetail?: string
  /** Both empty while there is no point. It lies in the division of `regionCode`. */
  lat: string
  lng: string
  regionCode: string
  regionLabel: string
  province: string
  city: string
  district: string
  floorCount: string
  hasElevator: string
  parking: string
}

export type AddressErrors = Partial<
  Record<'contactName' | 'contactPhone' | 'regionCode' | 'detail', string>
>

/** What another screen has found already. Links bring numbers as texts. */
export type AddressPrefill = { lat?: number | string; lng?: number | string; detail?: string }

const regionLabelOf = ({ province, city, district }: RegionParts) =>
  dedupRegionParts(province, city, district).join(' · ')

export function numberOf(value: number | string | null | undefined): number | undefined {
  const number = value === null || value === undefined || value === '' ? Number.NaN : Number(value)
  return Number.isFinite(number) ? number : undefined
}

export function newAddressForm({ lat, lng, detail = '' }: AddressPrefill = {}): AddressForm {
  return {
    contactName: '',
    contactPhone: '',
    detail,
    lat: String(numberOf(lat) ?? ''),
    lng: String(numberOf(lng) ?? ''),
    regionCode: '',
    regionLabel: '',
    province: '',
    city: '',
    district: '',
    floorCount: '',
    hasElevator: '',
    parking: '',
  }
}

export const formOfAddress = (address: ServiceAddress): AddressForm => ({
  contactName: address.contact_name ?? '',
  contactPhone: address.contact_phone ?? '',
  detail: stripAddressRegionPrefix(address.detail, address),
  lat: String(address.lat ?? ''),
  lng: String(address.lng ?? ''),
  regionCode: address.region_code ?? '',
  regionLabel: regionLabelOf(address),
  province: address.province ?? '',
  city: address.city ?? '',
  district: address.district ?? '',
  floorCount: String(address.floor_count ?? ''),
  hasElevator: address.has_elevator ?? '',
  parking: address.parking ?? '',
})

/** The division that the user picked. A position in another one says nothing of this address. */
export function withPickedRegion(
  form: AddressForm,
  code: string,
  path: readonly DivisionNode[],
): AddressForm {
  const [province = '', ...below] = path.map(({ name }) => name)
  const isMoved = form.regionCode !== '' && form.regionCode !== code
  return {
    ...form,
    ...(isMoved && {
      detail: form.detail === form.foundDetail ? '' : form.detail,
      lat: '',
      lng: '',
    }),
    regionCode: code,
    regionLabel: [province, ...below].filter(Boolean).join(' · '),
    province,
    city: below.length > 1 ? (below[0] ?? '') : province,
    district: below.at(-1) ?? '',
  }
}

/** Whether a place lies outside the division that the user has settled on. */
export const isElsewhere = (
  { regionCode }: AddressForm,
  place: ResolvedLocation,
  isRegionFixed: boolean,
) => isRegionFixed && Boolean(place.regionCode) && place.regionCode !== regionCode

/**
 * What a position adds to what is there. A division that the user has settled on stays, and then
 * nothing is taken from a point outside it.
 */
export function withPosition(
  form: AddressForm,
  point: { latitude: number; longitude: number },
  place: ResolvedLocation,
  isRegionFixed: boolean,
): AddressForm {
  if (isElsewhere(form, place, isRegionFixed)) return form
  const { poi, roadAddress, fullAddress, regionCode, province, city, district } = place
  const found = poi ? `${poi} · ${roadAddress ?? ''}` : roadAddress || fullAddress || ''
  return {
    ...form,
    detail: form.detail.trim() ? form.detail : found || form.detail,
    foundDetail: found,
    lat: String(point.latitude),
    lng: String(point.longitude),
    ...(!isRegionFixed &&
      regionCode && {
        regionCode,
        regionLabel: regionLabelOf(place) || form.regionLabel,
        province: province ?? '',
        city: city ?? '',
        district: district ?? '',
      }),
  }
}

export function addressFormErrors(form: AddressForm): AddressErrors {
  const errors: AddressErrors = {}
  if (!form.contactName.trim()) errors.contactName = '请填写联系人'
  if (!form.contactPhone.trim()) errors.contactPhone = '请填写联系电话'
  if (!form.regionCode) errors.regionCode = '请选择省市区县'
  if (!form.detail.trim()) errors.detail = '请填写详细地址'
  return errors
}

export function addressSaveBody(form: AddressForm, areaId?: number): AddressSaveBody {
  const text = (value: string) => value.trim() || null
  return {
    contactName: form.contactName.trim(),
    contactPhone: form.contactPhone.trim(),
    detail: form.detail.trim().replace(/\s*\n\s*/g, ' '),
    regionCode: form.regionCode,
    province: text(form.province),
    city: text(form.city),
    district: text(form.district),
    areaId,
    lat: numberOf(form.lat) ?? null,
    lng: numberOf(form.lng) ?? null,
    floorCount: numberOf(form.floorCount) ?? null,
    hasElevator: text(form.hasElevator),
    parking: text(form.parking),
  }
}
