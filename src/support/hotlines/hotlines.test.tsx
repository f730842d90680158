import { regions } from '@backend/core/regions'
import { stopInstance } from '@backend/regions/stop-city'
import { see } from '@test/gestures'
import { renderApp } from '@test/render-app'

test.each([
  ['13800000001', '028-0000-0101', undefined],
  ['13800000002', '添加地址后可查看本地客服电话', undefined],
  // Her address is in a city that has stopped since.
  ['13800000001', '暂未配置，请联系平台客服', 1],
])('the city’s part of the card tells the family %s "%s"', async (phone, text, stopped) => {
  await renderApp('/family/support', {
    login: { role: 'family', phone },
    before: ({ transact }) =>
      stopped && transact((db) => stopInstance(db, db(regions).get(stopped)!)),
  })
  await see(text)
  await see('400-000-0000')
})
