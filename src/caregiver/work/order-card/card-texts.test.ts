import type { CaregiverOrder } from '../caregiver-order'
import { type CardTexts, fullTexts } from './card-texts'

const time = { scheduled_date: '2026-05-01', scheduled_time: '09:00' }

test.each<[Partial<CaregiverOrder>, Partial<CardTexts>]>([
  [{}, { number: '', time: '', elder: '', warning: '', tools: '', subsidy: '', income: '0' }],
  [
    { order_no: 'QH20260501', ...time },
    { number: 'NO.0501', time: '2026-05-01 09:00' },
  ],
  [
    { ...time, items_snapshot: [{ name: '助浴', durationMin: 45 }] },
    { duration: ' · 标准时长 45分钟' },
  ],
  [
    { elder_name: '王秀英', elder_age: 80, elder_age_src: 82, elder_gender: '女' },
    { elder: '王秀英 82岁 女' },
  ],
  [{ elder_medical_history: '高血压', elder_diet_notes: '低盐' }, { warning: '高血压 · 低盐' }],
  [
    { tools_snapshot: [{ name: '毛巾', selfProvided: true }, { name: '手套' }, { name: '浴椅' }] },
    { tools: '需携带：手套、浴椅' },
  ],
  [{ travel_fee: 6.5, travel_mode: 'boat' }, { subsidy: '出行补贴：步行 ¥6.5' }],
])('the card of %j', (order, texts) => {
  expect(fullTexts({ id: 1, status: 'pending_dispatch', ...order })).toMatchObject(texts)
})
