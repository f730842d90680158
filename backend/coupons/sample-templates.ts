import type { TemplateRecord } from './coupons'

type Sample = Omit<TemplateRecord, 'id'>

const template = (
  title: string,
  amount: number,
  minAmount: number,
  more: Partial<Sample> = {},
): Sample => ({
  title,
  amount,
  minAmount,
  scope: 'service',
  totalQty: 0,
  perUserLimit: 1,
  validDays: 30,
  status: 'active',
  ...more,
})

export const sampleCouponTemplates: Sample[] = [
  template('新客首单立减券', 30, 99, { totalQty: 5000 }),
  template('上门助浴专享券', 20, 150, { perUserLimit: 2 }),
  template('冬日暖心关怀券', 15, 0, { validDays: 45, status: 'disabled' }),
  template('康复训练满减券', 50, 300, { totalQty: 200 }),
  template('适老商城通用券', 10, 59, { scope: 'mall', perUserLimit: 3, validDays: 15 }),
]
