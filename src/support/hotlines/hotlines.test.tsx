import { regions } from '@backend/core/regions'
import { stopInstance } from '@backend/regions/stop-city'
import { see } from '@test/gestures'
import { renderApp } from '@test/render-app'

test.each([
  ['13800000001', '028-0000-0101', []],
  ['13800000002', '添加地址后可查看本地客服电话', []],
  // One of her two cities has stopped since: she is served in the other, or in none.
  ['13800000001', '023-0000-0101', [1]],
  ['13800000001', '暂未配置，请联系平台客服', [1, 2]],
])('the city’s part of the card tells the family %s "%s"', async (phone, text, stopped) => {
  await renderApp('/family/support', {
    login: { role: 'family', phone },
    before: ({ transact }) =>
      transact((db) => {
        for (const id of stopped) stopInstance({ db, now: 0 }, db(regions).get(id)!)
      }),
  })
  await see(text)
  await see('400-000-0000')
})
