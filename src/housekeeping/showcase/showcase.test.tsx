import { arriveAt, failRead, press, pressText, see, told } from '@test/gestures'
import { renderApp } from '@test/render-app'
import { screen } from 'expo-router/testing-library'

const login = { role: 'family', phone: '13800000001' } as const

test("the list shows the family's city, and a card three of her services", async () => {
  await renderApp('/family/hk-staff', { login })
  await see('已服务 326 单')
  for (const text of ['向红英', '曾玉琼', '收纳整理']) expect(screen.queryByText(text)).toBeNull()
  await pressText('刘素芳')
  await see('从业 9 年')
  await see('收纳整理')
})

test('somebody without an item says why she cannot be booked, after a failed read too', async () => {
  await renderApp('/family/hk-staff-detail?id=3', {
    login,
    before: (backend) => failRead(backend, '/api/v1/housekeeping/staff/3'),
  })
  await press('重试')
  await see('暂无评分')
  expect(screen.queryByText('资料录入')).toBeNull()
  await press('暂无法预约')
  await told(/请通过「免费咨询」联系管家/)
})

test.each(['', '?id=4'])('the profile at "%s" is not found', async (query) => {
  await renderApp(`/family/hk-staff-detail${query}`, { login })
  await press('重试')
  await see('未找到该服务人员')
})

test('a failed list is no empty one', async () => {
  await renderApp('/family/hk-staff', {
    login,
    before: (backend) => failRead(backend, '/api/v1/housekeeping/staff', 9),
  })
  await see('重试')
  expect(screen.queryByText('该城市暂未上架家政服务人员')).toBeNull()
})

test('a guest is sent to the login', async () => {
  await renderApp('/family/hk-staff')
  await arriveAt('/family-login')
})
