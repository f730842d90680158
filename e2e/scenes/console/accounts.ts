import type { Page } from 'playwright-core'
import { type Levers, type Scene, tap } from '../../screens/scene'

const path = '/admin/accounts'

async function openSubBackend(page: Page) {
  await tap('子后台')(page)
  await page.getByRole('listitem', { name: '质控管理后台' }).getByRole('button').click()
}

function withoutStaff(levers: Levers) {
  for (const username of ['chongqing-cs', 'chongqing-finance']) {
    const { id } = levers.signIn({ username }).profile
    levers.changeRecord({ name: 'accounts', id: Number(id), changes: { regionId: 0 } })
  }
}

export const scenes: Scene[] = [
  { path, empty: true },
  { path, note: 'new', steps: tap('新增账号') },
  { path, note: 'edit', steps: tap('编辑') },
  { path, note: 'password', steps: tap('设置密码') },
  { path, note: 'batch', steps: tap('按岗位开启密码登录') },
  { path, note: 'wechat', steps: tap('绑定微信') },
  { path, note: 'sub-backends', dark: true, steps: openSubBackend },
  { path: '/branch/accounts' },
  { path: '/branch/accounts', note: 'no staff', as: 'chongqing', stage: withoutStaff },
  { path: '/branch/accounts', note: 'new', steps: tap('新增子账号') },
  { path: '/branch/accounts', note: 'permissions', dark: true, steps: tap('功能权限') },
]
