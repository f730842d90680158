import { see, tap } from './gestures'
import { journey } from './journey'

const [USERNAME, PASSWORD, NAME] = ['mianyang', 'Mianyang2026', '文绵']

journey('headquarters opens a city, whose master and families can use it at once', async (walk) => {
  const page = await walk.openConsole('/admin/accounts', 'hq')
  await see(page, '2 待审')
  await tap(page, '直接授权（城市）')
  await tap(page, '选择省 / 市 / 区县')
  await tap(page, '地区选项 四川省')
  await tap(page, '地区选项 绵阳市')
  await see(page, '已选满：四川省 绵阳市')
  for (const [label, text] of Object.entries({
    登录用户名: USERNAME,
    登录密码: PASSWORD,
    管理员姓名: NAME,
    管理联系电话: '13900001111',
    运营企业名称: '绵阳安心养老服务有限公司',
    营业执照统一社会信用代码: '91510700MA6SAMPLE3',
    法人姓名: '文建军',
    法人身份证号: '51079919800101001X',
  })) {
    await page.getByLabel(label, { exact: true }).fill(text)
  }
  await Promise.all([page.waitForResponse('**/grant-sms'), tap(page, '获取验证码')])
  const code = walk.backend.levers.smsOutbox().at(-1)?.text.match(/\d{6}/)?.[0] ?? ''
  await page.getByPlaceholder('输入6位验证码').fill(code)
  await tap(page, '验证并开通授权')
  await page.getByRole('dialog').getByText('城市管理后台授权开通成功').waitFor()
  await tap(page, '完成')

  await tap(page, '组织与网点')
  await page.getByRole('navigation', { name: '后台菜单' }).getByText('城市开通状态').click()
  await see(page, '城市开通状态一览')
  await page.getByRole('row').filter({ hasText: '绵阳' }).getByText('已开通').waitFor()

  await tap(page, '切换账号')
  await tap(page, '登录其他账号')
  await page.getByRole('tab', { name: '账号密码登录' }).click()
  await page.getByPlaceholder('请输入账号').fill(USERNAME)
  await page.getByPlaceholder('请输入密码').fill(PASSWORD)
  await page.keyboard.press('Enter')
  await page.waitForURL(({ pathname }) => pathname === '/branch/dashboard')
  await page.getByText(NAME).first().waitFor()

  const phone = await walk.open(walk.urls.family, { role: 'family', phone: '13800000001' })
  await phone.getByRole('button', { name: '城市：' }).click()
  await phone.getByRole('radio', { name: '绵阳' }).waitFor()
})
