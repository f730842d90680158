import type { CaregiverOrder } from '../caregiver-order'
import { healthRecords } from './health-records'

const recordsOf = (order: Partial<CaregiverOrder>) =>
  healthRecords({ id: 1, status: 'pending_visit', ...order })

test('one elder: the age of the order holds, the ID number is masked, empty rows are left out', () => {
  const elder = {
    age: 70,
    id_card_no: '510104194503124314',
    medications: '降压药',
    mobility: '',
    emergency_contact: { name: '林晓雯', relation: '女儿' },
  }
  expect(recordsOf({ elder, elder_age: 81 })).toEqual([
    {
      headline: { name: '未命名', age: 81, idCard: '510***********4314' },
      rows: [
        { label: '用药情况', value: '降压药' },
        { label: '紧急联系人', value: '林晓雯 · 女儿' },
      ],
    },
  ])
  expect(recordsOf({ elder: { age: 70 }, elders_snapshot: [] })).toEqual([])
})

test('several elders each get a record, also one of whom only the assessment is known', () => {
  const elders_snapshot = [
    {
      elder_age: 80,
      elder_allergy_history: '青霉素',
      elder_medications: '华法林',
      elder_emergency_contact: '{"name":"林晓雯","phone":"13900003333"}',
    },
    { elder_disability_level: 2 },
  ]
  expect(recordsOf({ elders_snapshot, elder: { name: '林国栋' } })).toMatchObject([
    {
      headline: { name: '档案待完善' },
      rows: [
        { label: '过敏史', value: '青霉素' },
        { label: '用药情况', value: '华法林' },
        { label: '紧急联系人', value: '林晓雯 · 13900003333' },
      ],
    },
    { headline: undefined, rows: [{ label: '评估结论', value: '待完善' }] },
  ])
})

test.each([
  [0, '2999-01-01T00:00:00', [{ value: '2020-01-02 · 有效期至 2999-01-01', isExpired: false }]],
  [3, '2021-01-01', [{ value: '2020-01-02 · 有效期至 2021-01-01（已过期）', isExpired: true }]],
  [3, null, [{ value: '2020-01-02' }]],
  [null, '2021-01-01', []],
])('the assessment of level %p until %p', (disability_level, assessment_expiry, rows) => {
  const assessment = { disability_level, assessment_date: '2020-01-02T08:00:00', assessment_expiry }
  expect(recordsOf({ elder: { name: '林国栋', ...assessment } })).toMatchObject([{ rows }])
})
