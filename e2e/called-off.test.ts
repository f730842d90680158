import { WAITING_FOR_VISIT } from '@backend/orders/order-test-world'
import { see, standAtTheDoor, tap } from './gestures'
import { journey } from './journey'

const FAMILY = { role: 'family', phone: '13800000001' } as const
const CAREGIVER = { role: 'caregiver', phone: '13800000101' } as const

journey('an order is called off while its caregiver is on her way', async (walk) => {
  const { open, urls } = walk
  const caregiver = await open(
    `${urls.caregiver}/caregiver/order-execute?id=${WAITING_FOR_VISIT}`,
    CAREGIVER,
  )
  await standAtTheDoor(caregiver.context())
  await see(caregiver, /^请按预约时间出发/)

  const family = await open(`${urls.family}/family/order-detail?id=${WAITING_FOR_VISIT}`, FAMILY)
  await family.getByRole('heading', { name: '待上门' }).waitFor()
  await tap(family, '取消订单')
  await family.getByRole('radio', { name: '老人身体不适' }).click()
  await family.getByLabel('补充说明').fill('老人住院了，这周先不做了')
  await tap(family, '提交取消申请')
  await see(family, '已提交')
  await tap(family, '确定')
  await family.getByRole('heading', { name: '取消审核中' }).waitFor()
  await see(caregiver, '家属已申请取消，平台审核中，出发前请先联系家属；审核通过后本单取消，不扣分')

  const desk = await walk.openConsole('/branch/order-cancel-requests', 'chengdu-dispatch')
  await tap(desk, '审核')
  await tap(desk, '通过')
  await see(desk, '已通过')

  await see(caregiver, '订单已取消，无需前往')
  await family.getByRole('heading', { name: '已退款' }).waitFor()

  // The family and the caregiver are told, and the marks are gone once they have read it.
  await tap(caregiver, '返回大厅')
  await caregiver.getByRole('button', { name: /^订单已取消/ }).click()
  await see(caregiver, /已取消，无需上门$/)
  await tap(caregiver, '返回')
  await caregiver.getByRole('button', { name: /^订单已取消/ }).waitFor({ state: 'detached' })
  await family.goto(urls.family)
  await family.getByRole('button', { name: /^消息，\d+ 条未读$/ }).click()
  await see(family, '退款成功')
  await family.goto(urls.family)
  await family.getByRole('button', { name: '消息', exact: true }).waitFor()
})
