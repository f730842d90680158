import { see } from '@test/gestures'
import { renderConsole } from '@test/render-app'

test('opens', async () => {
  await renderConsole('/branch/coupons', 'chengdu')
  await see('敬请期待')
})
