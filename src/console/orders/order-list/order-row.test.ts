import type { OrderStatus } from '@/core/status/order-status'
import type { OrderRow } from '../order-types'
import {
  afterRelease,
  cancelNote,
  cityChoices,
  detailParts,
  dispatchedText,
  flagsOf,
  gatesOf,
  reviewLine,
  shortTime,
  stateFlags,
  statusOf,
} from './order-row'

const order = (fields: Partial<OrderRow>): OrderRow => ({
  id: 1,
  order_no: 'A',
  status: 'completed',
  ...fields,
})

test.each<[OrderStatus, string]>([
  ['pending_payment', 'cancel'],
  ['pending_dispatch', 'dispatch cancel'],
  ['booked', 'dispatch cancel'],
  ['pending_visit', 'reassign cancel'],
  ['pending_service', 'reassign cancel'],
  ['paid', ''],
  ['in_service', ''],
  ['refunding', ''],
])('%s offers a dispatcher "%s", and others nothing', (status, all) => {
  const open = (mayDispatch: boolean) =>
    Object.entries(gatesOf(order({ status }), mayDispatch))
      .flatMap(([name, isOpen]) => (isOpen ? name : []))
      .join(' ')
  expect([open(true), open(false)]).toEqual([all, ''])
})

test('nobody is sent once the day has passed; where the family wants to cancel, that is decided first', () => {
  const waiting = order({ status: 'pending_dispatch' })
  expect(gatesOf({ ...waiting, hour_passed: true }, true).dispatch).toBe(true)
  expect(gatesOf({ ...waiting, hour_passed: true, day_passed: true }, true).dispatch).toBe(false)
  expect(gatesOf({ ...waiting, cancel_requested: true }, true)).toEqual({
    review: true,
    dispatch: true,
    reassign: false,
    cancel: false,
  })
  const texts = stateFlags({ ...waiting, caregiver_name: '谭小琴', hour_passed: true })
  expect(texts.map(({ text }) => text)).toEqual(['已派给 谭小琴，待接单', '预约时间已过'])
  const behindDoor = stateFlags({ ...waiting, nobody_home: true, hour_passed: true })
  expect(behindDoor.map(({ text }) => text)).toEqual(['上门后无人应门'])
})

test('who calls off or reassigns reads beforehand what else follows', () => {
  expect(cancelNote(order({ visits_left: 3 }))).toMatch(/^套餐剩余的 3 次服务将一并取消/)
  expect(cancelNote(order({}))).toBe('取消原因家属可见，原文发送')
  expect(afterRelease(order({}))).toBe('订单回到派单池')
  expect(afterRelease(order({ hour_passed: true }))).toMatch(/请随即手动派给他人/)
  const gone = order({ hour_passed: true, day_passed: true })
  expect(afterRelease(gone)).toMatch(/无法再派给他人/)
})

test('a row words its status, flags and review', () => {
  expect(statusOf(order({ status: 'booked' })).text).toBe('待接单')
  expect(flagsOf(order({ overdue: true, overtime: true, reject_count: 2 }))).toMatchObject([
    { text: '异常待处理' },
    { text: '被拒2次' },
  ])
  const guests = { elder_name: '林国栋', elders_count: 1, participant_count: 4 }
  expect(detailParts(order(guests))[0]).toBe('老人 林国栋（共4人参加）')
  expect(reviewLine(order({}))).toBe('未评价')
  expect(reviewLine(order({ review_star: 4 }))).toBe('已评价 4星 未填写评语')
  const full = { review_star: 5, review_platform_star: 3, review_anonymous: true }
  expect(reviewLine(order({ ...full, review_content: '👍'.repeat(50) }))).toBe(
    `已评价 5星·平台3星·匿名「${'👍'.repeat(40)}」`,
  )
})

test.each([
  ['2026-12-27', '09:00', '今天 09:00'],
  ['2026-12-28', '09:00-12:00', '12-28 09:00-12:00'],
  ['2027-01-02', '09:00', '01-02 09:00'],
  ['2025-12-27', '09:00', '2025-12-27 09:00'],
  [undefined, undefined, '-'],
])('%s %s is short on 2026-12-27', (scheduled_date, scheduled_time, text) => {
  expect(shortTime({ scheduled_date, scheduled_time }, '2026-12-27')).toBe(text)
})

test('the cities on offer follow the console', () => {
  const own = { isDelegate: false, delegateCityId: null, delegateCityName: null }
  const labels = (delegation: Parameters<typeof cityChoices>[0], isBranch: boolean) =>
    cityChoices(delegation, isBranch, [{ id: 1, name: '成都' }]).map((c) => `${c.key} ${c.label}`)
  expect(labels(own, false)).toEqual([' 全部城市', 'null 未归属', '1 成都'])
  expect(labels(own, true)).toEqual([' 全部（本市）', '1 成都'])
  expect(labels({ ...own, isDelegate: true }, true)).toEqual([' 本市'])
})

test('warnings are told also after a forced dispatch', () => {
  expect(dispatchedText({ warnings: ['甲', '乙'] }, '王', true)).toBe('已派单给 王\n甲；乙')
})
