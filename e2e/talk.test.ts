import assert from 'node:assert/strict'
import type { Page } from 'playwright-core'
import { see, tap } from './gestures'
import { journey } from './journey'

async function send(page: Page, text: string) {
  await page.getByRole('textbox').fill(text)
  await tap(page, '发送')
}

journey('the two sides of an order talk, then the family asks for help', async (walk) => {
  const { open, urls, backend } = walk
  const family = await open(`${urls.family}/family/order-chat?id=4`, {
    role: 'family',
    phone: '13800000001',
  })
  const caregiver = await open(`${urls.caregiver}/caregiver/order-chat?id=4`, {
    role: 'caregiver',
    phone: '13800000101',
  })
  await see(caregiver, '家属')
  await see(family, '暂无消息，打个招呼吧')
  await send(family, '门铃坏了，请敲门')
  await see(caregiver, '门铃坏了，请敲门')
  await caregiver.getByRole('textbox').fill('好的，九点到')
  await caregiver.keyboard.press('Enter')
  await see(family, '好的，九点到')

  for (const move of ['arrive', 'start', 'end', 'complete'] as const) {
    backend.levers.playOrder({ id: 4, move })
  }
  for (const page of [family, caregiver]) {
    await see(page, '订单已结束，联系通道已关闭（沟通记录保留，仅供查看）')
    assert.equal(await page.getByRole('textbox').count(), 0)
  }

  await family.goto(`${urls.family}/family/order-detail?id=4`)
  await tap(family, '联系客服')
  await see(family, /^正在咨询：订单 QH/)
  // Half an answer can only show if nothing on its way waits for the whole.
  backend.levers.spoilAnswer('stall')
  await tap(family, '发送')
  await see(family, /^订单的最新进度.*▋$/)
  await tap(family, '新会话')
  await tap(family, '如何修改预约时间？')
  await see(family, /^服务开始前.*收到通知。$/)

  walk.expectFault(/ERR_INCOMPLETE_CHUNKED_ENCODING/)
  backend.levers.spoilAnswer('break')
  await send(family, '怎么投诉')
  await tap(family, '重试')
  await see(family, /^很抱歉让您费心.*与您联系。$/)
  await tap(family, '转人工')
  await see(family, '已转人工，客服将在 9:00-21:00 联系你')
  assert.equal(backend.levers.records('support_tickets').length, 1)
})
