import { createBackend } from '@backend/backend'
import { clientOf } from '@backend/client'
import { failRead, retry, see, switchTo } from '@test/gestures'
import { renderConsole } from '@test/render-app'
import { screen } from 'expo-router/testing-library'
import { writeAuth } from '@/core/logins/saved-logins'

const FESTIVAL = '节日关怀快捷预约'
const SWITCH = '/api/v1/admin/catalog/quick-entries/festival-care'

const seeSwitch = (checked: boolean) => screen.findByRole('switch', { name: FESTIVAL, checked })

test('headquarters sets the default once it is read, and sees which cities differ', async () => {
  const backend = await renderConsole('/admin/activities', 'hq', {
    before: (backend) => failRead(backend, '/api/v1/admin/catalog/quick-entries'),
  })
  await see(/加载失败/)
  await see('已满员')
  expect(screen.queryByRole('switch', { name: FESTIVAL })).toBeNull()
  await clientOf(backend, { username: 'chongqing' })('PUT', SWITCH, { body: { enabled: true } })
  await retry()
  await see('城市覆盖：重庆显示')
  await switchTo(FESTIVAL, false)
  await seeSwitch(false)
})

test('who acts for a city sees and sets that city’s switch', async () => {
  const backend = createBackend({ levers: true })
  await clientOf(backend, { username: 'chengdu' })('PUT', SWITCH, { body: { enabled: false } })
  const login = backend.levers.signIn({ username: 'hq' })
  const { id } = (backend.levers.records('regions') as { id: number; cityId?: number }[]).find(
    ({ cityId }) => cityId === 2,
  )!
  await clientOf(backend)('POST', '/api/v1/admin/delegate-enter', {
    body: { region_id: id, mode: 'delegate' },
    headers: { authorization: `Bearer ${login.token}` },
  })
  await writeAuth('admin', login)
  await renderConsole('/branch/activities', null, { backend })

  await see('总部默认：显示（只读）')
  await seeSwitch(true)
  await switchTo(FESTIVAL, false)
  await seeSwitch(false)
  expect(backend.levers.records('quick_entry_settings').at(-1)).toMatchObject({ city_id: 2 })
})
