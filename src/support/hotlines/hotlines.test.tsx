import { see } from '@test/gestures'
import { renderApp } from '@test/render-app'

test.each([
  ['13800000001', '028-0000-0101'],
  ['13800000002', '添加地址后可查看本地客服电话'],
])('the city’s part of the card tells the family %s "%s"', async (phone, text) => {
  await renderApp('/family/support', { login: { role: 'family', phone } })
  await see(text)
  await see('400-000-0000')
})
