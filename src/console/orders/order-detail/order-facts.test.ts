import {
  amountLines,
  basicFacts,
  checkNames,
  fmtElderVal,
  itemLines,
  splitLine,
  trackLines,
} from './order-facts'

test.each([
  ['  ', '—'],
  [[], '—'],
  [true, '—'],
  [null, '—'],
  [0, '0'],
  [['扶手', ' 坡道 '], '扶手、坡道'],
  [{ name: '林', phone: '', age: 50 }, 'name: 林 / age: 50'],
])('the snapshot value %j reads %s', (value, text) => expect(fmtElderVal(value)).toBe(text))

test('amounts are worked out in cents, and the coupon is not taken off twice', () => {
  expect(amountLines({ total_amount: 100.3, travel_fee: 0.1, discount_amount: 20 })).toEqual([
    ['服务费（优惠后）', '¥100.2'],
    ['出行费（步行）', '+¥0.1'],
    ['优惠券抵扣', '-¥20'],
  ])
  expect(amountLines({ total_amount: 5, travel_fee: 8 })[0]).toEqual(['服务费（优惠后）', '¥0'])
  expect(
    itemLines({
      items_snapshot: [{ name: '助浴', completed: false, finalPrice: 80 }],
      addons_snapshot: [{ name: '夜间', rate: 0.07 }, { name: '楼层' }],
    }),
  ).toEqual([
    ['助浴（未完成：-）', '¥80'],
    ['夜间', '+7%'],
    ['楼层', '+¥0'],
  ])
})

test('older and broken records still read', () => {
  const settlement_ratio_snapshot = { hq: 0.7, franchisee: 0.2, caregiver: 0.1 }
  expect(splitLine({ settlement_ratio_snapshot })).toBe('历史比例单：总部70% / 城市20% / 护理员10%')
  expect(splitLine({ settlement_ratio_snapshot, tech_fee: 0 })).toMatch(/^技术服务费¥0（费率0%）/)
  expect(splitLine({})).toBe('-')
  expect(['["资质","片区"]', '[资质', '7'].map(checkNames)).toEqual(['资质、片区', '无', '无'])
  expect(trackLines({ departed_at: '2026-05-01 10:00', departure_source: 'manual' })).toEqual([
    '暂无轨迹数据',
    '离岗打卡：2026-05-01 10:00（人工确认：定位失败，无 GPS 坐标）',
  ])
})

test('of an activity staff read how many come, and where', () => {
  const guests = { participant_count: 4, session_location: '少城社区活动室' }
  const facts = basicFacts({ id: 1, order_no: 'A', status: 'booked', ...guests })
  expect(facts).toContainEqual({ label: '参与人数', value: '4人（含老人本人）' })
  expect(facts).toContainEqual({ label: '地址', value: '少城社区活动室', wide: true })
})
