import { drawSignature, tap } from './gestures'
import { journey } from './journey'
import { payFor } from './road/booking'

journey('a family pays, follows the visit and signs it off', async ({ open, urls, backend }) => {
  const family = { role: 'family', phone: '13800000001' } as const
  const id = 6
  const page = await open(`${urls.family}/family/order-pay?id=${id}`, family)
  await payFor(page)
  await page.getByText('派单进度').waitFor()

  const status = (text: string) => page.getByRole('heading', { name: text }).waitFor()
  await status('待接单')
  for (const [move, text] of [
    ['accept', '待上门'],
    ['arrive', '待服务'],
    ['start', '服务中'],
  ] as const) {
    backend.levers.playOrder({ id, move })
    await status(text)
  }
  backend.levers.playOrder({ id, move: 'end' })
  backend.levers.playOrder({ id, move: 'complete' })
  await status('已完成')

  await tap(page, '去签字')
  await drawSignature(page)
  await page.getByTestId('carelog-agree').click()
  await page.getByTestId('carelog-submit').click()
  await page.getByText('已签字确认').waitFor()
  await page.getByText(/^待您签字/).waitFor({ state: 'detached' })

  await tap(page, '评价')
  await tap(page, '提交评价')
  await page.getByText('请先对护工服务进行星级评分').waitFor()
  await tap(page, '确定')
  for (const group of await page.getByRole('radiogroup').all()) {
    await group.getByRole('radio').last().click()
  }
  await tap(page, '提交评价')
  await tap(page, '好的')
  await page.getByText('我的评价').waitFor()
})
