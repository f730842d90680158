import { accStatus, fitting, listedPhone, NO_FILTERS, verifyState } from './list-rules'

const NOW = Date.parse('2026-05-01T09:30:00+08:00')
const LATER = '2026-05-02T09:30:00+08:00'

test.each([
  [{ status: 'pending_review', banned_until: LATER }, 'pending', '审核中'],
  [{ is_deleted: true, id_verified: true }, 'deleted', '已认证'],
  [{ banned_until: LATER, dispatch_blocked: true, id_verified: true }, 'banned', '已认证'],
  [{ banned_until: '2026-05-01T09:00:00+08:00' }, 'active', '未认证'],
  [{ dispatch_blocked: true, is_online: false }, 'restricted', '未认证'],
  [{ is_online: false, face_check_status: 'processing' }, 'offline', '审核中'],
])('%j is %s and %s', (facts, state, badge) => {
  const caregiver = { id: 1, status: 'approved', ...facts }
  expect([accStatus(caregiver, NOW), verifyState(caregiver).text]).toEqual([state, badge])
})

test('a search finds ids, phones and names in any case; phones are masked', () => {
  const rows = [
    { id: 138, status: 'approved', name: 'Amy' },
    { id: 2, status: 'approved', phone: '13800000101' },
  ]
  const found = (keyword: string) => fitting(rows, { ...NO_FILTERS, keyword }).map(({ id }) => id)
  expect([found(' aMY '), found('138'), found('0101')]).toEqual([[138], [138, 2], [2]])
  expect(found('138 0000-0101')).toEqual([2])
  expect(['13800000101', '028-1234', ''].map(listedPhone)).toEqual(['138****0101', '028-1234', '-'])
})
