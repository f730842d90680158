import type { Page } from 'playwright-core'
import { agree, button, tap } from '../gestures'

/** Has the first elder of a family treated at home by a nurse of the hospital in 锦江区. */
export async function bookNurse(family: Page, origin: string) {
  await family.goto(`${origin}/family/category?categoryId=2`)
  await family.getByRole('radio', { name: /^锦江区人民医院/ }).click()
  await family.getByRole('radio', { name: /^专科护理增值/ }).click()
  await family.getByRole('checkbox', { name: /^吸痰护理/ }).click()
  await tap(family, '立即预约')
  await family.getByText(/^服务医院：锦江区人民医院/).waitFor()
  await family.getByLabel('医生姓名').fill('陈文远')
  // What is still being read moves the ticks below it when it comes.
  await button(family, /提交并预付/).click({ trial: true })
  await agree(family, /^已阅读并同意《居家养老/)
  await agree(family, /^已阅读并同意《医疗护理/)
  await submitAndPay(family)
}

/** Ends on the paid order. */
export async function submitAndPay(family: Page) {
  await tap(family, /提交并预付/)
  await tap(family, '去支付')
  await payFor(family)
}

/** From an order's pay page to the paid order. */
export async function payFor(family: Page) {
  await family.getByRole('radio', { name: '支付宝' }).click()
  await tap(family, /^确认支付 ¥/)
  const [cashier] = await Promise.all([family.waitForEvent('popup'), tap(family, '确认支付')])
  await tap(cashier, '确认支付')
  await family.getByText('支付成功', { exact: true }).waitFor()
  await tap(family, '查看订单')
  await family.getByRole('heading', { name: '待接单' }).waitFor()
}

/** Orders the package whose page is open; it is yet to be paid. */
export async function orderPackage(family: Page) {
  await agree(family)
  await tap(family, '提交订单')
  await tap(family, '去支付')
  await family.waitForURL(/order-detail/)
}
