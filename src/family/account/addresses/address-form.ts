import type { Versioned } from '@/core/api/api'
import type { FormErrors } from '@/core/form/use-form'
import { dedupRegionParts, type RegionParts, stripAddressRegionPrefix } from '@/core/format/address'
import { plainPhone } from '@/core/format/phone-number'
import { asNumber } from '@/core/router/params'
import type { DivisionNode } from '@/device/places/region-requests'
import type {
  AddressSaveBody,
  ResolvedLocation,
  ServiceAddress,
} from '@/domain/elders/service-address'

export type AddressForm = {
  version?: string
  contactName: string
  contactPhone: string
  detail: string
  /** The detail as a position has told it. */
  foundDetail?: string
  /** The text with which the point was told: whatever is typed later may mean another place. */
  placedDetail?: string
  /**
   * Where the address lies. Like `lng`, it is empty while there is no point, which lies in the
   * division of `regionCode`.
   */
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
  /** The service area that the phone is in. */
  area: { id: number; name: string | null } | null
  /** Whether the division is the record's or the user's: no position changes it. */
  isRegionFixed: boolean
}

/** What another screen has found already. */
export type AddressPrefill = { lat?: number; lng?: number; detail?: string }

const regionLabelOf = ({ province, city, district }: RegionParts) =>
  dedupRegionParts(province, city, district).join(' · ')

export function newAddressForm({ lat, lng, detail = '' }: AddressPrefill = {}): AddressForm {
  return {
    contactName: '',
    contactPhone: '',
    detail,
    placedDetail: detail,
    lat: String(lat ?? ''),
    lng: String(lng ?? ''),
    regionCode: '',
    regionLabel: '',
    province: '',
    city: '',
    district: '',
    floorCount: '',
    hasElevator: '',
    parking: '',
    area: null,
    isRegionFixed: false,
  }
}

export const formOfAddress = (address: ServiceAddress): AddressForm => ({
  version: address.version,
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
  area: null,
  isRegionFixed: true,
})

/** Gives what a picked division changes. A position in another one says nothing of this address. */
export function changesByRegion(
  form: AddressForm,
  code: string,
  path: readonly DivisionNode[],
): Partial<AddressForm> {
  const [province = '', ...below] = path.map(({ name }) => name)
  const isMoved = form.regionCode !== '' && form.regionCode !== code
  return {
    ...(isMoved && { lat: '', lng: '' }),
    ...(isMoved && form.detail === form.foundDetail && { detail: '' }),
    area: null,
    isRegionFixed: true,
    regionCode: code,
    regionLabel: [province, ...below].filter(Boolean).join(' · '),
    province,
    city: below.length > 1 ? (below[0] ?? '') : province,
    district: below.at(-1) ?? '',
  }
}

/** Whether a place lies outside the division that the user has settled on. */
export const isElsewhere = ({ regionCode, isRegionFixed }: AddressForm, place: ResolvedLocation) =>
  isRegionFixed && Boolean(place.regionCode) && place.regionCode !== regionCode

/**
 * What a new address loses once it is not where the phone is. Not even the district counts then, until
 * the family has picked it.
 */
export const NOT_HERE: Partial<AddressForm> = {
  lat: '',
  lng: '',
  area: null,
  regionCode: '',
  regionLabel: '',
}

/** Who wanted the position to be looked up. */
export type Asked = 'by itself' | 'by the user'

/**
 * Gives what a position adds to what is there. A division that the user has settled on stays, and
 * then nothing is taken from a point outside it. A text that is there already gets the point only when
 * the user asks for that.
 */
export function changesByPosition(
  form: AddressForm,
  point: { latitude: number; longitude: number },
  place: ResolvedLocation,
  asked: Asked,
): Partial<AddressForm> {
  if (isElsewhere(form, place)) return {}
  const { poi, roadAddress, fullAddress, regionCode, province, city, district } = place
  const found = poi ? `${poi} · ${roadAddress ?? ''}` : roadAddress || fullAddress || ''
  return {
    ...(found && !form.detail.trim() && { detail: found }),
    foundDetail: found,
    placedDetail: asked === 'by the user' ? form.detail.trim() || found : found,
    lat: String(point.latitude),
    lng: String(point.longitude),
    ...(!form.isRegionFixed &&
      regionCode && {
        regionCode,
        regionLabel: regionLabelOf(place) || form.regionLabel,
        province: province ?? '',
        city: city ?? '',
        district: district ?? '',
      }),
  }
}

/** Says what is wrong. The division comes last: it is picked, and cannot take the focus. */
export const addressFormErrors = (form: AddressForm): FormErrors<AddressForm> => ({
  contactName: form.contactName.trim() ? undefined : '请填写联系人',
  contactPhone: form.contactPhone.trim() ? undefined : '请填写联系电话',
  detail: form.detail.trim() ? undefined : '请填写详细地址',
  regionCode: form.regionCode ? undefined : '请选择省市区县',
})

/** Gives what is sent of a form; `isNew` of an address that is not saved yet. */
export function addressSaveBody(form: AddressForm, isNew: boolean): Versioned<AddressSaveBody> {
  const text = (value: string) => value.trim() || null
  const hasPoint = form.lat !== '' && form.lng !== ''
  const isPlaced = hasPoint && form.detail.trim() === form.placedDetail?.trim()
  return {
    version: form.version,
    contactName: form.contactName.trim(),
    contactPhone: plainPhone(form.contactPhone),
    detail: form.detail.trim().replace(/\s*\n\s*/g, ' '),
    regionCode: form.regionCode,
    province: text(form.province),
    city: text(form.city),
    district: text(form.district),
    areaId: form.area?.id,
    lat: asNumber(form.lat) ?? null,
    lng: asNumber(form.lng) ?? null,
    floorCount: asNumber(form.floorCount) ?? null,
    hasElevator: text(form.hasElevator),
    parking: text(form.parking),
    ...(isNew && isPlaced && { isSamePlace: true }),
  }
}
