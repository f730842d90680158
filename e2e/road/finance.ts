import type { Locator, Page } from 'playwright-core'
import { button, see, tap } from '../gestures'

export async function holds(place: Locator, ...texts: string[]) {
  for (const text of texts) await place.getByText(text, { exact: true }).first().waitFor()
}

export const rowOf = (desk: Page, text: string) => desk.getByRole('row').filter({ hasText: text })

/** The amount on a tile, in cents. */
export async function centsOn(desk: Page, tile: string) {
  const group = desk.getByRole('group', { name: new RegExp(`^${tile}.*¥`) })
  const name = await group.getAttribute('aria-label')
  return Math.round(100 * Number(name!.match(/¥([\d,.]+)/)![1]!.replaceAll(',', '')))
}

/** The total of all clearing sheets, in cents. */
export async function settledTotal(desk: Page, origin: string) {
  await desk.goto(`${origin}/admin/finance`)
  await desk.getByRole('tab', { name: '分润结算单' }).click()
  return centsOn(desk, '结算总额')
}

/** Approves a refund, and gives the place that says what is left of each share. */
export async function approveRefund(desk: Page, origin: string, orderNo: string) {
  const row = rowOf(desk, orderNo)
  await desk.goto(`${origin}/admin/finance/refunds`)
  await see(desk, '退款审批工作台')
  await row.getByRole('button', { name: '同意退款' }).click()
  await tap(desk, '确认退款')
  await see(desk, '已退款并生成负金额冲正结算单')
  await button(desk, '同意退款').waitFor({ state: 'detached' })
  return row.getByRole('group', { name: '回退后净额' })
}
