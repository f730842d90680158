import type { Page } from 'playwright-core'
import { button, see, tap } from './gestures'
import { journey } from './journey'

const PHONE = '13800000002'
const REASON = '多次辱骂护理员'

async function logIn(app: Page) {
  await app.getByPlaceholder('请输入手机号').fill(PHONE)
  await app.getByPlaceholder('请输入密码').fill('Qinghe2026')
  // Nobody agrees to what is not named yet.
  await app.getByRole('link', { name: '《用户服务协议》' }).waitFor()
  await app.getByRole('checkbox').setChecked(true)
  await tap(app, '提交密码登录')
}

journey('a family is seen online, banned with a reason, and let in again', async (walk) => {
  walk.expectFault(/status of 40[13]/)
  const home = `${walk.urls.family}/`
  const app = await walk.open(`${home}family-login`)
  await tap(app, '切换到账号密码登录')
  await logIn(app)
  await app.waitForURL(home)

  const desk = await walk.openConsole('/admin/users', 'hq')
  await tap(desk, '周建国，在线详情')
  await see(desk, '在线用户详情')
  const phone = desk.getByRole('group', { name: '手机号' })
  await phone.getByText('138****0002').waitFor()
  await phone.getByRole('button', { name: '查看完整' }).click()
  await phone.getByText(PHONE).waitFor()
  await phone.getByText('本次查看已记录').waitFor()
  await tap(desk, '关闭')
  await phone.waitFor({ state: 'detached' })

  const row = desk.getByRole('row').filter({ hasText: '老周' })
  await row.getByText(/^最后登录 .* · 127\.0\.0\.1$/).waitFor()
  await row.getByText('老周').click()
  await tap(desk, '封禁账号')
  await desk.getByRole('radio', { name: '7天' }).click()
  await desk.getByPlaceholder('请填写封禁原因（必填）').fill(REASON)
  await tap(desk, '确认封禁')
  await see(desk, '操作已生效')
  await button(desk, '解封账号').waitFor()

  // The app learns of it with its next request.
  await app.reload()
  await app.waitForFunction(`!localStorage.getItem('qinghe_auth_family')`)
  await app.goto(`${home}family-login`)
  await tap(app, '切换到账号密码登录')
  await logIn(app)
  await see(app, new RegExp(`账号已被封禁至 .*，原因：${REASON}`))

  await tap(desk, '解封账号')
  await see(desk, '操作已生效')
  await button(desk, '封禁账号').waitFor()
  await app.reload()
  await tap(app, '切换到账号密码登录')
  await logIn(app)
  await app.waitForURL(home)
})
