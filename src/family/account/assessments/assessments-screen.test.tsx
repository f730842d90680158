import { decideAssessment } from '@backend/orders/order-test-world'
import { choose, failRead, press, retry, see, seeFailure, told, type } from '@test/gestures'
import { renderApp } from '@test/render-app'
import { fireEvent, screen } from 'expo-router/testing-library'
import { ASSESS_ITEMS } from '@/domain/assessments/disability'

const login = { role: 'family', phone: '13800000001' } as const
const FATHER = '/family/assessments?elderId=1'
const SUBMIT = '提交自评申请'

test('the family assesses, staff conclude, and the elder’s card tells the level', async () => {
  const backend = await renderApp('/family/elders', { login })
  await press('陈桂芳，失能评估')
  await see('暂无评估记录')
  await press('+ 自评申请')
  for (const { label } of ASSESS_ITEMS.slice(1)) {
    fireEvent.press(screen.getByLabelText(`${label}，5 · 需部分帮助`))
  }
  await press(SUBMIT)
  await told('还有 1 项未评分，请完成全部 17 项')
  await see('待评完')

  await choose('进食，0 · 可自理')
  type('补充说明', '上月住院')
  await see('总分 30.5')
  await see('参考 1级 · 轻度失能')
  const path = '/api/v1/family/elders/2/assessments'
  backend.levers.planFault({ path, method: 'POST', status: 400, body: { error: '请稍后再交' } })
  await press(SUBMIT)
  await told('请稍后再交')
  await press(SUBMIT)
  await told('提交成功', 'OK')
  await see('总分 30.5 分')
  await see('备注：上月住院')
  await see('平台已收到申请，正式等级以医保部门评估结论为准。')

  await decideAssessment(backend, { score: 10 })
  await press('返回')
  await see('2级 · 中度失能（2026-05-01 评估）')
  expect(screen.getAllByText('2级 中度失能')).toHaveLength(2)
})

test('the conclusion is the one level of her record, whatever her assessments said', async () => {
  const record = { created_at: '2026-01-05', type: 'formal', status: 'completed' }
  const list = [
    { ...record, id: 3, type: 'self', status: 'rejected', reject_reason: '缺病历' },
    { ...record, id: 1, disability_level: 4, expiry_date: '2036-01-06' },
  ]
  await renderApp(FATHER, {
    login,
    before({ levers }) {
      const changes = { disability_level: 0, assessment_expiry: '2026-01-06' }
      levers.changeRecord({ name: 'elders', id: 1, changes })
      const path = '/api/v1/family/elders/1/assessments'
      levers.planFault({ path, status: 200, body: { list } })
    },
  })
  await see('0级 · 基本正常')
  await see('评估结论已过期，请重新发起评估申请')
  await see('驳回原因：缺病历。可修改后重新提交（新记录，历史留存）。')
  expect(screen.getByLabelText('进度：已驳回')).toBeTruthy()
})

test('a failed read does not say that there is no conclusion', async () => {
  await renderApp(FATHER, {
    login,
    before: (backend) => failRead(backend, '/api/v1/family/elders/1/assessments'),
  })
  await seeFailure()
  expect(screen.queryByText('待评估')).toBeNull()
  await retry()
  await see('2级 · 中度失能')
})

test('an elder’s number is digits only', async () => {
  await renderApp(`${FATHER}%2F..%2F2`, { login })
  await see('未指定老人')
})
