import { onlineDuration } from '@/console/kit'
import { ASSESS_ITEMS } from '@/domain/assessments/disability'
import { formalObjection, formalStart, withDate } from './assessments/assessment-rules'
import { planContent, planObjection, thresholdText } from './care-plans/plan-rules'

test('only sound scores of the family are filled in', () => {
  const items = [
    { key: 'eating', score: '10' },
    { key: 'bathing', score: 7 },
    { key: 'grooming', score: null },
    null,
  ]
  expect(formalStart({ items_json: JSON.stringify(items) }).scores).toEqual({ eating: 10 })
  expect(formalStart({ items_json: '[{' }).scores).toEqual({})
})

const scored = formalStart({ items_json: ASSESS_ITEMS.map(({ key }) => ({ key, score: 5 })) })

test.each([
  ['2024-02-29', '2025-03-01', undefined],
  ['2026-13-01', '2026-13-01', '日期无效'],
  [' 2026-01-01', scored.expiry, '格式无效'],
])('an assessment on "%s" holds until %s', (date, expiry, objection) => {
  const values = { ...scored, ...withDate(scored, date) }
  expect([values.expiry, formalObjection(values)?.[0]]).toEqual([expiry, objection])
  expect(withDate({ ...scored, isExpiryEdited: true }, date)).toEqual({ date })
})

const planOf = (serviceName: string, freqPerWeek: string, durationMinutes: string) => ({
  elder: { id: 1, name: '林国栋', disability_level: 2 },
  month: '2026-06',
  rows: [
    { serviceName: ' ', freqPerWeek: '99', durationMinutes: '', notes: '' },
    { serviceName, freqPerWeek, durationMinutes, notes: '' },
  ],
  remark: '',
})

test.each([
  ['', '1', '15', '至少一项服务'],
  ['助浴', '', '14', '频次不正确'],
  ['助浴', '22', '15', '频次不正确'],
  ['助浴', '1', '1441', '时长不正确'],
  ['助浴', '21', '1440', undefined],
])('"%s" %s times for %s minutes: %s', (name, times, minutes, objection) => {
  expect(planObjection(planOf(name, times, minutes))?.[0]).toBe(objection)
})

test('rows without a name are not sent', () => {
  expect(planContent(planOf(' 助浴 ', '2', '30')).items).toEqual([
    { serviceName: '助浴', freqPerWeek: 2, durationMinutes: 30, notes: '' },
  ])
})

test.each([
  ['1.', '1.'],
  ['1a。5', '1.5'],
  ['1.2.3', '1.23'],
  ['-', ''],
])('a threshold typed as "%s" reads "%s"', (typed, text) => {
  expect(thresholdText(typed)).toBe(text)
})

test.each([
  [-1, '刚刚'],
  [59, '59 秒'],
  [60, '1 分钟'],
  [3599, '59 分钟'],
  [3600, '1 小时 0 分'],
])('online for %d s: %s', (seconds, text) => {
  const since = '2026-05-01T09:30:00+08:00'
  expect(onlineDuration(since, Date.parse(since) + seconds * 1000)).toBe(text)
})
