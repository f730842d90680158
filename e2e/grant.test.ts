import { see, tap } from './gestures'
import { journey } from './journey'
import { grantMianyang, MASTER, switchTo } from './road/city'

journey('headquarters opens a city, whose master and families can use it at once', async (walk) => {
  const page = await walk.openConsole('/admin/accounts', 'hq')
  await see(page, '2 待审')
  await grantMianyang(page, walk)

  await tap(page, '组织与网点')
  await page.getByRole('navigation', { name: '后台菜单' }).getByText('城市开通状态').click()
  await see(page, '城市开通状态一览')
  await page.getByRole('row').filter({ hasText: '绵阳' }).getByText('已开通').waitFor()

  await switchTo(page, MASTER)
  await page.waitForURL(({ pathname }) => pathname === '/branch/dashboard')

  const phone = await walk.open(walk.urls.family, { role: 'family', phone: '13800000001' })
  await phone.getByRole('button', { name: '城市：' }).click()
  await phone.getByRole('radio', { name: '绵阳' }).waitFor()
})
