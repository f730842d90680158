import assert from 'node:assert/strict'
import type { Page } from 'playwright-core'
import { agree, button, see, tap } from './gestures'
import { journey, type Walk } from './journey'
import { TOMORROW } from './road/steps'
import { PEOPLE } from './screens/scene'

const DISH = '时令养生粥'

const choose = (page: Page, name: string | RegExp) =>
  page.getByRole('radio', { name }).first().click()

/**
 * Opens the cooking services of a city. The family's city is that of the address it has chosen, and
 * it has one in each.
 */
async function openDishesIn(city: string, page: Page, { backend, urls }: Walk) {
  const addresses = backend.levers.records('service_addresses') as { id: number; city?: string }[]
  const { id } = addresses.find((address) => address.city === city)!
  await page.evaluate((chosen) => localStorage.setItem('qhlj_selected_address_v1', chosen), `${id}`)
  const cityId = city === '成都市' ? 1 : 2
  const read = page.waitForResponse(new RegExp(`/catalog/items\\?cityId=${cityId}`))
  await page.goto(`${urls.family}/family/category?categoryId=4`)
  await read
  await choose(page, /^上门烹饪/)
  await see(page, '节日团圆饭')
}

journey(
  'a new service is sold where headquarters authorises it, and nowhere else',
  async (walk) => {
    const desk = await walk.openConsole('/admin/catalog', 'hq')
    await tap(desk, /^区块9 /)
    await tap(desk, '新增到本区块')
    await desk.getByLabel('服务名称', { exact: true }).fill(DISH)
    await desk.getByLabel('单价（元）').fill('88')
    const chooser = desk.waitForEvent('filechooser')
    await tap(desk, '上传封面')
    await (await chooser).setFiles('public/sample/signature.png')
    await button(desk, '替换图片').waitFor()
    await tap(desk, '保存并生效')

    const row = desk.getByRole('row').filter({ hasText: DISH })
    await row.getByText('未覆盖城市·C端不可见').waitFor()
    await row.getByRole('button', { name: '编辑' }).click()
    await desk.getByRole('checkbox', { name: '成都' }).click()
    await tap(desk, '保存并生效')
    await see(desk, '配置已实时同步家属端与护理端')
    await row.getByText('1城在售').waitFor()

    const phone = await walk.open(walk.urls.family, { role: 'family', phone: PEOPLE.family.usual })
    await openDishesIn('重庆市', phone, walk)
    await phone.getByText(DISH).waitFor({ state: 'detached' })

    await openDishesIn('成都市', phone, walk)
    await see(phone, DISH)
    // Its picture loads once it is scrolled to.
    await phone.getByText(DISH).scrollIntoViewIfNeeded()
    const saved = walk.backend.levers.records('catalog_items').at(-1) as { cover_image?: string }
    assert.ok(saved.cover_image)
    const cover = phone.locator(`img[src$="${saved.cover_image}"]`)
    await cover.scrollIntoViewIfNeeded()
    // Fails for a picture that did not arrive.
    await cover.evaluate((picture: HTMLImageElement) => picture.decode())

    await tap(phone, '立即预约')
    const [, month, day] = TOMORROW.split('-').map(Number)
    await choose(phone, /^预约单/)
    await choose(phone, `${month}月${day}日`)
    await choose(phone, '10:00')
    await phone.locator('[aria-live=polite]', { hasText: '¥88' }).waitFor()
    await agree(phone)
    await tap(phone, /提交并预付/)
    await see(phone, '下单成功')
    const order = walk.backend.levers.records('service_orders').at(-1)
    const { total_amount, items_snapshot } = order as unknown as Record<string, { name: string }[]>
    assert.deepEqual([total_amount, items_snapshot?.[0]?.name], [88, DISH])
  },
)
