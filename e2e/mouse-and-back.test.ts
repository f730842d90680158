import assert from 'node:assert/strict'
import { setTimeout } from 'node:timers/promises'
import type { Locator, Page } from 'playwright-core'
import { agree, button, standAtTheDoor, tap } from './gestures'
import { journey } from './journey'

const FAMILY = { role: 'family', phone: '13800000001' } as const

async function drag(page: Page, from: Locator, by: number) {
  await from.hover()
  const { x, y, width, height } = (await from.boundingBox())!
  await page.mouse.down()
  await page.mouse.move(x + width / 2 + by, y + height / 2, { steps: 8 })
  await page.mouse.up()
}

/** Waits until the left edge of something stands between two places of the window. */
async function standsAt(page: Page, thing: Locator, from: number, to: number) {
  await page.waitForFunction(
    ([element, from, to]) => {
      const { left } = element!.getBoundingClientRect()
      return left >= from && left <= to
    },
    [await thing.elementHandle(), from, to] as const,
  )
}

journey('a mouse and a keyboard reach all of a strip', async ({ open, urls }) => {
  const page = await open(`${urls.family}/orders`, FAMILY)
  const filters = page.getByRole('radiogroup', { name: '订单状态' }).getByRole('radio')
  const first = filters.first()
  const third = filters.nth(2)
  const last = filters.last()

  await drag(page, third, -150)
  await standsAt(page, first, -140, -120)
  assert.ok(await first.isChecked(), 'A drag is no press')
  await third.click()
  assert.ok(await third.isChecked())

  await page.mouse.wheel(0, 2000)
  await standsAt(page, last, 200, 340)
  for (let presses = 0; presses < 20; presses++) await page.keyboard.press('ArrowLeft')
  await standsAt(page, first, 16, 16)

  await standAtTheDoor(page.context())
  // Reduced motion keeps the pages from turning by themselves.
  await page.emulateMedia({ reducedMotion: 'reduce' })
  await page.goto(urls.family)
  const carousel = page.getByRole('group', { name: '轮播图' }).getByTestId('pager')
  await carousel.hover()
  const edge = (await carousel.boundingBox())!.x
  await drag(page, carousel, -60)
  await standsAt(page, carousel.locator('> * > *').nth(1), edge - 1, edge + 1)
  assert.equal(new URL(page.url()).pathname, '/')
})

journey("the browser's back button closes the top layer first", async ({ open, urls }) => {
  const page = await open(`${urls.family}/family/addresses`, FAMILY)
  const back = () => page.evaluate(() => history.back())
  const layer = (name: string | RegExp) => page.getByRole('dialog', { name })
  const closed = (name: string | RegExp) => layer(name).waitFor({ state: 'hidden' })
  const at = (path: string) => page.waitForURL(urls.family + path)
  const form = '编辑地址'

  // The page with which the visit began is tried as it is, and after a reload.
  for (const before of [async () => {}, () => page.reload()]) {
    await before()
    await tap(page, /^编辑.*的地址/)
    await layer(form).waitFor()
    await back()
    await closed(form)
    await at('/family/addresses')
  }

  // One layer at a time, and what was typed is not lost.
  await tap(page, /^编辑.*的地址/)
  await page.getByLabel('联系人').fill('周女士')
  await tap(page, /^所属省市区县/)
  await layer('选择地区').waitFor()
  await back()
  await closed('选择地区')
  await back()
  await layer('放弃已填写的内容？').waitFor()
  await back()
  await closed('放弃已填写的内容？')
  assert.equal(await page.getByLabel('联系人').inputValue(), '周女士')

  // Closed by its button, a layer leaves no step behind.
  await tap(page, '取消')
  await tap(page, '放弃')
  await closed(form)
  await back()
  await at('/blank')

  // Deeper in the app: a dialog, and the router's history afterwards.
  await standAtTheDoor(page.context())
  await page.goto(urls.family)
  await page
    .getByRole('button', { name: /^居家生活照料/ })
    .first()
    .dblclick()
  // Its second half is meant for no service of the page that has opened.
  await page.getByRole('checkbox', { name: /^喂食喂水/ }).waitFor()
  assert.equal(await page.getByRole('checkbox', { checked: true }).count(), 0)
  await page.getByRole('checkbox', { name: /^喂食喂水/ }).click()
  await page.getByRole('checkbox', { name: /^口腔清洁/ }).click()
  const category = page.url()
  await tap(page, /去结算/)
  await tap(page, /提交并预付/)
  const checkout = page.url()
  const dialog = page.getByTestId('dialog-host')
  await dialog.waitFor()
  await back()
  await dialog.waitFor({ state: 'hidden' })
  assert.equal(page.url(), checkout)
  await back()
  await page.waitForURL(category)
  await page.goForward()

  // The app's own step back is not caught, though a sheet waits on the page below.
  await tap(page, /管理/)
  await button(page, '+ 添加').waitFor()
  const addresses = page.url()
  await back()
  await page
    .getByText(/^《.*》$/)
    .first()
    .click()
  await page.getByRole('dialog').waitFor()
  await page.goForward()
  await page.waitForURL(addresses)
  await tap(page, '返回')
  await page.waitForURL(checkout)
  await page.getByRole('dialog').waitFor()
  await back()
  await page.getByRole('dialog').waitFor({ state: 'hidden' })
  assert.equal(page.url(), checkout)

  // An open dialog leads on: its page stays one step below the next, and the order between them.
  await agree(page)
  await tap(page, /提交并预付/)
  await tap(page, '去支付')
  await page.waitForURL(/\/family\/order-pay/)
  await back()
  await page.waitForURL(/\/family\/order-detail/)
  await back()
  await page.waitForURL(category)
  // One step, however often it is pressed, also where only the browser knows the way.
  await page.reload()
  await button(page, '返回').dblclick()
  await at('/')
  await page.getByRole('tab', { name: '首页' }).waitFor()

  // Pressed again after a glance it leads another step back, though browsers call that double.
  await page.getByRole('tab', { name: /^我的/ }).click()
  await page.getByRole('button', { name: /设置/ }).first().click()
  await at('/family/settings')
  await page.getByRole('button', { name: /^个人资料/ }).click()
  await at('/family/profile-edit')
  await button(page, '返回').hover()
  for (const clickCount of [1, 2]) {
    await setTimeout(400)
    await page.mouse.down({ clickCount })
    await page.mouse.up({ clickCount })
  }
  await at('/profile')
})

journey('no line ends inside a door number', async ({ open, urls }) => {
  const page = await open(`${urls.family}/family/addresses`, FAMILY)
  const street = page.getByText('锦华苑3号楼2单元501', { exact: true })
  const lines = await street.evaluate((element) => {
    // A width of 0 breaks the line wherever it may break.
    element.style.width = '0'
    return [...element.children].map((part) => [part.textContent, part.getClientRects().length])
  })
  assert.deepEqual(lines, [
    ['3号楼', 1],
    ['2单元501', 1],
  ])
})

journey('a long press opens a tab, and Enter leaves the focus in its field', async (walk) => {
  const { open, urls } = walk
  const page = await open(urls.family)
  await page.getByRole('tab', { name: /^我的/ }).click({ delay: 900 })
  await page.waitForURL(`${urls.family}/profile`)

  const fields = [
    { path: '/family-login', name: '手机号' },
    { path: '/family-login', name: '请输入6位验证码' },
    { path: '/forgot-password', name: '确认新密码' },
    { path: '/family/search', name: /搜索/ },
  ]
  for (const { path, name } of fields) {
    await page.goto(urls.family + path)
    const field = page.getByRole('textbox', { name }).first()
    await field.fill('1')
    await field.press('Enter')
    // The focus would go a moment later.
    await page.waitForTimeout(300)
    assert.ok(await field.evaluate((element) => element === document.activeElement), `${name}`)
  }
})
