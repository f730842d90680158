import assert from 'node:assert/strict'
import { clientOf } from '@backend/client'
import { see, tap } from './gestures'
import { journey } from './journey'
import { PEOPLE } from './screens/scene'

const FAMILY = { role: 'family', phone: PEOPLE.family.usual } as const
const FILING = '蜀ICP备20260001号-7'

journey('headquarters closes medical care and changes the filing of the open app', async (walk) => {
  const home = await walk.open(walk.urls.family, FAMILY)
  await see(home, '蜀ICP备00000000号')

  const desk = await walk.openConsole('/admin/config', 'hq')
  await desk.getByRole('textbox', { name: '备案号文字' }).fill(FILING)
  await tap(desk, '保存备案配置')
  await see(desk, '备案信息展示已更新')
  await see(home, FILING)

  await desk.reload()
  await desk.getByRole('switch', { name: '启用专业医疗护理服务', checked: true }).click()
  await desk.getByRole('switch', { name: '启用专业医疗护理服务', checked: false }).waitFor()
  await tap(desk, '保存医疗护理设置')
  await see(desk, '专业医疗护理服务开关已更新')

  await home.goto(`${walk.urls.family}/family/category?categoryId=2`)
  await see(home, '该服务尚未开通')

  const ask = clientOf(walk.backend, FAMILY)
  const { list } = (await ask('GET', '/api/v1/catalog/items?cityId=1')).body
  const { id } = list.find(({ name }: { name: string }) => name === '伤口换药')
  const { body } = await ask('POST', '/api/v1/orders', {
    body: {
      itemIds: [id],
      elderIds: [1],
      addressId: 1,
      agreedAgreement: true,
      agreedMedical: true,
      caregiverCount: 1,
      scheduledDate: '2099-01-05',
      scheduledTime: '09:00',
    },
  })
  assert.match(body.error, /暂未开通/)
})

journey('a payment key that is put into the mask of the old one takes its place', async (walk) => {
  const desk = await walk.openConsole('/admin/pay-channels', 'hq')
  const key = desk.getByRole('textbox', { name: 'APIv3 密钥' })
  await key.fill('merchant-key-0001')
  await desk.getByRole('button', { name: '保存配置' }).first().click()
  await desk.locator('input[value="****0001"]').waitFor()
  for (const place of ['End', 'Home', 'ArrowLeft']) {
    await key.fill('****0001')
    await key.click()
    await desk.keyboard.press(place)
    await desk.keyboard.insertText('merchant-key-0002')
    assert.equal(await key.inputValue(), 'merchant-key-0002', place)
  }
})
