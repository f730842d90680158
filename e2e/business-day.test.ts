import assert from 'node:assert/strict'
import { localDate } from '@backend/core/clock'
import type { Page } from 'playwright-core'
import { acknowledge, button, see, tap } from './gestures'
import { journey, type Walk } from './journey'
import { COMPANY, grantMianyang, logInByPassword, MASTER, switchTo } from './road/city'
import { approveRefund, centsOn, holds, rowOf, settledTotal } from './road/finance'
import { admitNewcomer, applyIn } from './road/newcomer'
import { calmly, takeTheSteps } from './road/road'
import type { Setting } from './road/setting'
import { stepsIn } from './road/steps'

/** The city's own price, in place of ¥35: 65 % of it are no whole cents. */
const PRICE = 41.9

/** What is left of the three shares of a franchise, after the refund. */
const HERS = 27.24
const PLATFORMS = 6.28
const COMPANYS = 8.38

const MIANYANG: Setting = {
  division: ['四川省', '绵阳市', '涪城区'],
  area: '城厢片区',
  estate: '涪江花园',
  company: COMPANY,
  door: { lng: 104.7523, lat: 31.4609 },
  total: 69.9,
  income: 45.44,
  undone: 28,
}

const HQ = { username: 'hq', name: '何静' }
const FINANCE = { username: 'hq-finance', name: '钱敏' }
const CASHIER = { username: 'cashier', name: '金楠' }

const TRANSFER = 'T20260001'

/** This journey takes as long as five others. */
const TIME_LIMIT = 600_000

journey('one day of business, from a new city to its first payout', walkTheDay, TIME_LIMIT)

async function walkTheDay(walk: Walk) {
  const { urls, backend } = walk
  const day = localDate(Date.now())
  const desk = await walk.openConsole('/admin')
  const visit = (path: string) => desk.goto(urls.consoles + path)

  await logInByPassword(desk, HQ)
  const settledBefore = await settledTotal(desk, urls.consoles)
  await visit('/admin/accounts')
  await grantMianyang(desk, walk)
  await authoriseItems(desk, walk)

  await switchTo(desk, MASTER)
  await setPrice(desk, walk)
  const caregiver = await applyIn(MIANYANG, walk)
  await visit('/branch/orders')
  await admitNewcomer(desk)

  const { family, order } = await takeTheSteps(walk, caregiver, stepsIn(MIANYANG), calmly)
  const orderNo = order().order_no

  await switchTo(desk, FINANCE)
  const net = await approveRefund(desk, urls.consoles, orderNo)
  await holds(net, `总部 ¥${PLATFORMS}`, `加盟商 ¥${COMPANYS}`, `护理员 ¥${HERS}`)

  await withdrawAll(caregiver, walk)
  await passBothReviews(desk, walk)
  await switchTo(desk, CASHIER)
  await payOut(desk, walk)

  // Her wallet.
  await caregiver.reload()
  await see(caregiver, '已到账')
  const all = `¥${HERS}`
  await reads(caregiver, { 可提现余额: '¥0', 审核中冻结: '¥0', 累计已提现: all, 累计收入: all })

  // The family's order.
  await family.goto(`${urls.family}/orders/${orderNo}`)
  await see(family, /^金额 ¥28 ｜ 状态：已退款$/)
  await see(family, /^签字人：139\*{4}0002 /)
  await reads(family, { 订单总额: '¥69.9', 已预付金额: '¥69.9', 未完成项退款: '-¥28' })

  // Finance, at headquarters and in the city.
  assert.equal((await settledTotal(desk, urls.consoles)) - settledBefore, 4190)
  await switchTo(desk, MASTER)
  await visit('/branch/finance')
  await desk.getByRole('tab', { name: '分润结算单' }).click()
  const shares = ['结算总额', '平台', '加盟商结算', '护理员'].map((tile) => centsOn(desk, tile))
  assert.deepEqual(await Promise.all(shares), [4190, 628, 838, 2724])

  // The city's cockpit.
  await visit('/branch/dashboard')
  await holds(desk.getByRole('list', { name: '各城市业绩 TOP10' }), '绵阳', `¥${PRICE}`)
  const todays = await centsOn(desk, '今日GMV')
  // Midnight may have come between the payment and now.
  if (localDate(Date.now()) === day) assert.equal(todays, 4190)
  backend.levers.checkBooks(undefined)
}

/** Waits until each figure stands beside its name. */
async function reads(page: Page, figures: Record<string, string>) {
  for (const [name, figure] of Object.entries(figures)) {
    await holds(page.getByText(name, { exact: true }).locator('..'), figure)
  }
}

async function authoriseItems(desk: Page, { urls }: Walk) {
  await desk.goto(`${urls.consoles}/admin/catalog`)
  await tap(desk, /更多操作/)
  await desk.getByText('批量授权城市').click()
  for (const name of [/^绵阳/, /^喂食喂水/, /^口腔清洁/]) {
    await desk.getByRole('checkbox', { name }).click()
  }
  await tap(desk, '批量授权（2 项 × 1 城）')
  await desk.getByRole('dialog', { name: '批量授权城市' }).waitFor({ state: 'detached' })
}

async function setPrice(desk: Page, { urls }: Walk) {
  await desk.goto(`${urls.consoles}/branch/catalog`)
  await tap(desk, /^区块1 /)
  const row = rowOf(desk, '喂食喂水')
  await row.getByRole('button', { name: '编辑' }).click()
  await desk.getByLabel('本城售价（元）').fill(String(PRICE))
  await tap(desk, '保存并生效')
  await see(desk, '本城配置已更新，实时同步家属端与护理端')
  await row.getByText(`¥${PRICE.toFixed(2)}`, { exact: true }).waitFor()
}

async function withdrawAll(page: Page, { urls }: Walk) {
  await page.goto(`${urls.caregiver}/earnings`)
  await see(page, '退款冲正')
  await tap(page, '申请提现')
  await tap(page, '+ 立即绑定')
  await page.getByLabel('账户名称').fill('我的支付宝')
  await page.getByLabel('账号', { exact: true }).fill('13900000050')
  await tap(page, '确认绑定')
  await button(page, '确认绑定').waitFor({ state: 'detached' })
  await page.getByRole('radio', { name: /^我的支付宝/, checked: true }).waitFor()
  await tap(page, '全部提现')
  await tap(page, '确认提现')
  await acknowledge(page, '申请成功')
  await see(page, '审核中')
}

async function herRequest(desk: Page, { urls }: Walk) {
  await desk.goto(`${urls.consoles}/admin/finance`)
  await desk.getByRole('tab', { name: /^提现审批/ }).click()
  const row = rowOf(desk, '刘春梅')
  await holds(row, `¥${HERS}`)
  return row
}

async function passBothReviews(desk: Page, walk: Walk) {
  const row = await herRequest(desk, walk)
  await row.getByRole('button', { name: '初审通过（转复审）' }).click()
  await tap(desk, '确认通过')
  await see(desk, /^已进入「待财务复审」/)
  await row.getByRole('button', { name: '财务复审' }).click()
  await tap(desk, '复审通过')
  await see(desk, /请由出纳账号执行打款/)
}

async function payOut(desk: Page, walk: Walk) {
  const row = await herRequest(desk, walk)
  await row.getByRole('button', { name: '标记已打款' }).click()
  await desk.getByLabel('外部流水号（与截图二选一）').fill(TRANSFER)
  await tap(desk, '确认已打款')
  await see(desk, /^已标记打款/)
  await see(desk, `外部流水号：${TRANSFER}`)
}
