import type { Versioned } from '@/core/api/api'
import type { FormErrors } from '@/core/form/use-form'
import type { MallAddress } from './mall-address'

/** An address as it is typed and sent. */
export interface AddressDraft {
  receiverName: string
  receiverPhone: string
  province: string
  city: string
  district: string
  detail: string
  isDefault: boolean
}

export const draftOf = (address: Partial<MallAddress>): Versioned<AddressDraft> => ({
  version: address.version,
  receiverName: address.contact_name ?? '',
  receiverPhone: address.contact_phone ?? '',
  province: address.province ?? '',
  city: address.city ?? '',
  district: address.district ?? '',
  detail: address.detail ?? '',
  isDefault: !!address.is_default,
})

export const addressErrors = (draft: AddressDraft): FormErrors<AddressDraft> => ({
  ...(!draft.receiverName.trim() && { receiverName: '请填写收货人姓名' }),
  ...(!/^1[3-9]\d{9}$/.test(draft.receiverPhone.trim()) && { receiverPhone: '请填写正确的手机号' }),
  ...(!(draft.province && draft.city && draft.district) && { district: '请选择省/市/区' }),
  ...(!draft.detail.trim() && { detail: '请填写详细地址' }),
})
