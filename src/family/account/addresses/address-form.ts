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
  contactName: string
  contactPhone: string
  detail: string
  /** The detail as a position has told it. */
  foundDetail?: string
  /** The text whose place the point is; without one, it is that of whatever is typed. */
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
  contactName: address.contact_name ?? '',
  contactPhone: address.contact_phone ?? '',
  detail: stripAddressRegionPrefix(address.detail, address),
  placedDetail: stripAddressRegionPrefix(address.detail, address),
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
 * The street with its number, or else the name of the estate: "红星路三段26号", and of
 * "锦华苑3号楼501" the "锦华苑". Building and door lie within the place.
 */
const placeName = (text: string) => /^\D*(\d+号(?!楼))?/.exec(text)?.[0].trim() || text

/** Whether a text names the place that another one told. */
const isSamePlace = (text: string, told: string) =>
  told.split(' · ').some((part) => part.trim() !== '' && text.includes(placeName(part.trim())))

const NOWHERE = { lat: '', lng: '', area: null, floorCount: '', hasElevator: '', parking: '' }

/**
 * What is known of the place that the typed text names: its point, its service area and its building.
 * Who writes another place over the one that a position has found sits in an office, and means the
 * parents' home; over a saved one, the elder has moved.
 */
export const placeOf = (form: AddressForm): Pick<AddressForm, keyof typeof NOWHERE> => {
  const { detail, placedDetail } = form
  return !placedDetail || !detail.trim() || isSamePlace(detail, placedDetail) ? form : NOWHERE
}

/**
 * Whether only a position speaks for the division, and the text names another place: who writes the
 * parents' street at the office would send somebody to that street in her own city.
 */
export const isRegionInDoubt = (form: AddressForm) =>
  !form.isRegionFixed &&
  placeOf(form) !== form &&
  !(form.district && form.detail.includes(form.district))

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

export function addressSaveBody(form: AddressForm): AddressSaveBody {
  const text = (value: string) => value.trim() || null
  const { lat, lng, area, floorCount, hasElevator, parking } = placeOf(form)
  return {
    contactName: form.contactName.trim(),
    contactPhone: plainPhone(form.contactPhone),
    detail: form.detail.trim().replace(/\s*\n\s*/g, ' '),
    regionCode: form.regionCode,
    province: text(form.province),
    city: text(form.city),
    district: text(form.district),
    areaId: area?.id,
    lat: asNumber(lat) ?? null,
    lng: asNumber(lng) ?? null,
    floorCount: asNumber(floorCount) ?? null,
    hasElevator: text(hasElevator),
    parking: text(parking),
  }
}
