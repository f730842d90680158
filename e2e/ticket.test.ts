import type { Page } from 'playwright-core'
import { button, see, tap } from './gestures'
import { journey } from './journey'

const SUBJECT = '周六的预约想改到下午'
const REPLY = '下午的时段已经约满了'
const RULING = '由总部协调，改到周六下午三点'

const rowOf = (desk: Page) =>
  desk.getByRole('list', { name: '工单' }).getByRole('listitem').filter({ hasText: SUBJECT })

journey('a consult that the city cannot solve is ruled on by headquarters', async (walk) => {
  const address = `${walk.urls.family}/family/support?presetSubject=${encodeURIComponent(SUBJECT)}`
  const phone = await walk.open(address, { role: 'family', phone: '13800000001' })
  await phone.getByRole('textbox', { name: '详细描述' }).fill('上午要带老人去复查')
  await tap(phone, '提交工单')
  await see(phone, '已提交至本地城市客服，请留意回复')
  await phone.getByTestId('dialog-host').getByRole('button').last().click()
  await button(phone, /^工单 #1/).waitFor()

  const city = await walk.openConsole('/branch/support', 'chengdu-cs')
  await see(city, '本板块有 1 条未读消息')
  await tap(city, '定位第一条未读')
  await city.getByRole('textbox', { name: '回复内容' }).fill(REPLY)
  await tap(city, '回复')
  await city.getByRole('log').getByText(REPLY).waitFor()

  await tap(phone, /^工单 #1/)
  await see(phone, '城市客服')
  await see(phone, REPLY)
  await tap(phone, '未解决')
  await see(phone, '用户反馈未解决，客服将继续跟进')

  await tap(city, '刷新')
  await rowOf(city).getByText('客户反馈未解决').waitFor()
  await tap(city, '一键升级总部')
  await see(city, '总部处理中 · 城市只读')
  // The next login takes this one's place in the browser.
  await city.close()

  const hq = await walk.openConsole('/admin/hq-support', 'hq')
  await hq.getByRole('tab', { name: '总部待裁定 1', selected: true }).waitFor()
  await rowOf(hq).getByText(SUBJECT).click()
  await hq.getByRole('textbox', { name: '裁定结论' }).fill(RULING)
  await tap(hq, '总部裁定并关闭')
  await see(hq, '该工单已由总部裁定关闭，归档只读')

  await tap(phone, '返回工单列表')
  await tap(phone, /^工单 #1/)
  await see(phone, '总部质控最终裁定')
  await see(phone, RULING)
  await see(phone, '工单已裁定关闭，如有新问题请重新提交')
})
