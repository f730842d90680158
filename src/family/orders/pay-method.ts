export type PayMethodType = 'bank_card' | 'wechat' | 'alipay'

/** How a family likes to pay. */
export interface FamilyPayMethod {
  id: number
  type: PayMethodType
  label: string
  bank_name?: string
  /** Masked. */
  account_no: string
  is_default: boolean
}

export interface PayMethodBody {
  type: PayMethodType
  label: string
  accountNo: string
  bankName?: string
  isDefault: boolean
}
