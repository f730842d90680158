import assert from 'node:assert/strict'
import type { Page } from 'playwright-core'
import { journey } from './journey'

/** The path on which a page comes to rest, once it shows something to tap. */
async function restingPath(page: Page) {
  await page.getByRole('button').or(page.getByRole('link')).first().waitFor()
  await page.waitForLoadState('networkidle')
  return new URL(page.url()).pathname
}

const NOT_FOUND = '页面不存在'

journey('the three origins show their first screens', async ({ open, urls }) => {
  const expectScreen = async (url: string, path: string) => {
    const page = await open(url)
    assert.equal(await restingPath(page), path)
    assert.equal(await page.getByText(NOT_FOUND).count(), 0)
  }
  await Promise.all([
    expectScreen(urls.family, '/'),
    expectScreen(urls.caregiver, '/hall'),
    expectScreen(urls.consoles, '/admin'),
  ])
})

journey("each app turns the other one's paths away", async ({ open, urls }) => {
  const ways = [
    [`${urls.caregiver}/family/booking`, '/hall'],
    [`${urls.caregiver}/orders`, '/hall'],
    [`${urls.caregiver}/orders/7`, '/hall'],
    [`${urls.family}/me`, '/'],
    [`${urls.family}/caregiver/orders`, '/'],
    [`${urls.family}/caregiver-quick-login`, '/caregiver-quick-login'],
  ] as const
  for (const [url, path] of ways) {
    const page = await open(url)
    assert.equal(await restingPath(page), path, url)
    await page.close()
  }
})

journey('an unknown path says so and leads home', async ({ open, urls }) => {
  const page = await open(`${urls.family}/no/such/path`)
  await page.getByText(NOT_FOUND).waitFor()
  await page.getByRole('button', { name: '返回首页' }).click()
  await page.waitForURL(`${urls.family}/`)
})

journey(
  'a screen whose script did not load comes with a retry',
  async ({ open, urls, expectFault }) => {
    expectFault(/services-\w+\.js/)
    const page = await open(urls.family)
    await page.route(/\/services-\w+\.js/, (route) => route.abort('failed'), { times: 1 })
    await page.getByRole('button', { name: '全部服务', exact: true }).click()
    await page.getByRole('button', { name: '点击重试' }).click()
    await page.getByText('翻身叩背', { exact: true }).filter({ visible: true }).first().waitFor()
    assert.equal(new URL(page.url()).pathname, '/family/services')
  },
)

journey(
  'a script that could not be fetched ahead is fetched when its screen opens',
  async ({ open, urls, expectFault }) => {
    expectFault(/category-\w+\.js/)
    const page = await open('about:blank')
    await page.route(/\/category-\w+\.js/, (route) => route.abort('failed'), { times: 1 })
    await Promise.all([page.waitForEvent('requestfailed'), page.goto(urls.family)])
    await page.getByText('居家生活照料', { exact: true }).first().click()
    await page.getByText('查看服务详情与告知').first().waitFor()
  },
)
