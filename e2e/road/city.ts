import { SAMPLE_PASSWORD } from '@backend/auth/sample-accounts'
import type { Page } from 'playwright-core'
import { see, tap } from '../gestures'
import type { Walk } from '../journey'

export const MASTER = { username: 'mianyang', password: 'Mianyang2026', name: '文绵' }

export const COMPANY = '绵阳安心养老服务有限公司'

/** Opens 绵阳 for a company and its master, as headquarters does on "授权管理". */
export async function grantMianyang(page: Page, { backend }: Walk) {
  await tap(page, '直接授权（城市）')
  await tap(page, '选择省 / 市 / 区县')
  await tap(page, '地区选项 四川省')
  await tap(page, '地区选项 绵阳市')
  await see(page, '已选满：四川省 绵阳市')
  for (const [label, text] of Object.entries({
    登录用户名: MASTER.username,
    登录密码: MASTER.password,
    管理员姓名: MASTER.name,
    管理联系电话: '13900001111',
    运营企业名称: COMPANY,
    营业执照统一社会信用代码: '91510700MA6SAMPLE3',
    法人姓名: '文建军',
    法人身份证号: '51079919800101001X',
  })) {
    await page.getByLabel(label, { exact: true }).fill(text)
  }
  await Promise.all([page.waitForResponse('**/grant-sms'), tap(page, '获取验证码')])
  const code = backend.levers.smsOutbox().at(-1)?.text.match(/\d{6}/)?.[0] ?? ''
  await page.getByPlaceholder('输入6位验证码').fill(code)
  await tap(page, '验证并开通授权')
  await page.getByRole('dialog').getByText('城市管理后台授权开通成功').waitFor()
  await tap(page, '完成')
}

type Staff = { username: string; name: string; password?: string }

/** Logs in on the consoles' login page. */
export async function logInByPassword(page: Page, staff: Staff) {
  const { username, name, password = SAMPLE_PASSWORD } = staff
  await page.getByRole('tab', { name: '账号密码登录' }).click()
  await page.getByPlaceholder('请输入账号').fill(username)
  await page.getByPlaceholder('请输入密码').fill(password)
  await page.keyboard.press('Enter')
  // The menu of who sat here before stays until the login is through.
  await page
    .getByRole('navigation', { name: '后台菜单' })
    .getByText(name, { exact: true })
    .waitFor()
}

/** Logs somebody else in who sits down at an open console. */
export async function switchTo(page: Page, staff: Staff) {
  await tap(page, '切换账号')
  await tap(page, '登录其他账号')
  await logInByPassword(page, staff)
}
