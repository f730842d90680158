import { isMistyped, parseNumber } from '@/console/kit'
import type { FormErrors } from '@/core/form/use-form'
import type { HousekeepingStaffProfile } from '../../showcase/staff-profile'

export const MOST_PHOTOS = 9

export type StaffForm = ReturnType<typeof formOfStaff>

/** The form of a housekeeper, or of a new one that has at most a city. */
export const formOfStaff = (staff: Partial<HousekeepingStaffProfile>) => ({
  version: staff.version,
  name: staff.name ?? '',
  cityId: staff.cityId ?? null,
  avatarKey: staff.avatarKey,
  avatarUrl: staff.avatar ?? null,
  /** The photos as they are shown; `photoKeys` has the keys of those that were uploaded here. */
  photos: staff.photos ?? [],
  photoKeys: {} as Record<string, string>,
  serviceItemsText: staff.serviceItems?.join('、') ?? '',
  serviceArea: staff.serviceArea ?? '',
  intro: staff.intro ?? '',
  years: String(staff.years || ''),
  certsText: staff.certs?.join('、') ?? '',
  rating: String(staff.rating ?? ''),
  ordersDone: String(staff.ordersDone ?? ''),
  status: staff.status === 'off' ? 'off' : 'on',
  sort: String(staff.sort ?? 0),
  hkItemId: staff.hkItemId,
})

export const NEW_STAFF = { avatarKey: null, hkItemId: null }

const splitText = (text: string) =>
  text
    .split(/[,，、\r\n]/)
    .map((piece) => piece.trim())
    .filter(Boolean)
    .slice(0, 20)

/**
 * The error of a field that is no number: sent as nothing, a slip of the finger would erase the
 * stored figure.
 */
const notNumber = (text: string, label: string) =>
  isMistyped(text) ? `${label}请填写数字` : undefined

export function staffErrors(form: StaffForm, hasOwnCity: boolean): FormErrors<StaffForm> {
  const noCity = hasOwnCity ? '当前账号城市信息缺失' : '请选择归属城市'
  return {
    name: form.name.trim() ? undefined : '请填写姓名',
    cityId: form.cityId ? undefined : noCity,
    years: notNumber(form.years, '从业年限'),
    rating: notNumber(form.rating, '评分'),
    ordersDone: notNumber(form.ordersDone, '完成单量'),
  }
}

export const staffBody = (form: StaffForm) => ({
  name: form.name.trim(),
  cityId: form.cityId,
  avatarKey: form.avatarKey,
  photos: form.photos.map((photo) => form.photoKeys[photo] ?? photo),
  serviceItems: splitText(form.serviceItemsText),
  serviceArea: form.serviceArea.trim(),
  intro: form.intro.trim(),
  years: parseNumber(form.years) ?? 0,
  certs: splitText(form.certsText),
  rating: parseNumber(form.rating),
  ordersDone: parseNumber(form.ordersDone),
  status: form.status,
  sort: parseNumber(form.sort) || 0,
  hkItemId: form.hkItemId,
})
