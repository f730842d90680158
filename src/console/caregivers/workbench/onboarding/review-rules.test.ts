import {
  banDaysOf,
  buildMaterials,
  examBadge,
  examLine,
  scoreBadge,
  unfinishedOf,
} from './review-rules'

test.each([
  ['3.5', 3],
  ['400', 400],
  ['0', undefined],
  ['-2', undefined],
  ['', undefined],
])('a ban of "%s" days', (text, days) => expect(banDaysOf(text)).toBe(days))

test.each([
  [90, { tone: 'success' }],
  [89, { tone: 'sky' }],
  [50, { tone: 'warning' }],
  [45, { tone: 'danger' }],
  [39, { tone: 'danger', solid: true }],
])('a score of %d', (behavior_score, look) => {
  const text = `B级 ${behavior_score}分`
  expect(scoreBadge({ current_level: 'B', behavior_score })).toEqual({ text, ...look })
})

test.each([
  [{ status: 'completed', passed: false, score: 0 }, '未通过', '及格线 80 分 ｜ 得分 0'],
  [{ status: 'pending', score: null }, '待完成', '及格线 80 分'],
  [{ status: 'started' }, '进行中', '及格线 80 分'],
])('an exam %j', (facts, badge, line) => {
  const exam = { id: 1, pass_score: 80, ...facts }
  expect([examBadge(exam).text, examLine(exam)]).toEqual([badge, line])
})

test('having no certificate is nothing to warn of', () => {
  expect(unfinishedOf({ certs: [] })).toEqual(['① 实名认证未完成', '② 人脸活体检测未通过'])
})

test('materials leave out what has no picture', () => {
  const certs = [
    { id: 1, status: 'pending' },
    { id: 2, status: 'pending', photo_url: 'c', valid_until: '2030-01-02T00:00:00Z' },
  ]
  expect(buildMaterials({ id_card_back_url: 'b', certs })).toEqual([
    { of: 'back', label: '身份证国徽面', url: 'b' },
    { of: 2, label: '证书', url: 'c', meta: '编号 -｜-｜有效期至 2030-01-02' },
  ])
})
