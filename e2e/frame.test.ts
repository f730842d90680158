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
