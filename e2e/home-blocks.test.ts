import { see, tap } from './gestures'
import { journey } from './journey'
import { PEOPLE } from './screens/scene'

const PRODUCT = '医用检查手套'

journey('a saved composition reaches the open family app without a reload', async (walk) => {
  const phone = await walk.open(walk.urls.family, { role: 'family', phone: PEOPLE.family.usual })
  const mallTabs = [/商城/, /购物车/].map((name) => phone.getByRole('tab', { name }))
  for (const tab of mallTabs) await tab.waitFor()
  await see(phone, '优选组合套餐')

  const desk = await walk.openConsole('/admin/home-blocks', 'hq')
  await tap(desk, '添加商品推荐')
  await desk.getByRole('checkbox', { name: PRODUCT }).click()
  await desk.getByRole('region', { name: '首页预览' }).getByText(PRODUCT).waitFor()
  await desk.getByRole('tab', { name: '护理端首页' }).click()
  await see(desk, '护理端 · 首页')
  await desk.getByRole('tab', { name: '家属端首页' }).click()
  await tap(desk, '测试环境 保存')
  await see(desk, '已保存，前端即时生效')

  await phone.getByText(PRODUCT).waitFor()

  await desk.getByRole('switch', { name: '启用适老商城' }).click()
  await see(desk, /全国的商城随之关闭/)
  await tap(desk, '测试环境 保存')
  for (const tab of mallTabs) await tab.waitFor({ state: 'hidden' })
  await phone.getByText(PRODUCT).waitFor({ state: 'hidden' })
})
