import type { Page } from 'playwright-core'
import { type Scene, tap } from '../../screens/scene'

const HOME = { path: '/admin/home-blocks' }

const inHall =
  (...names: string[]) =>
  async (page: Page) => {
    await page.getByRole('tab', { name: '护理端首页' }).click()
    await tap(...names)(page)
  }

export const scenes: Scene[] = [
  HOME,
  { ...HOME, note: 'slot', steps: tap('配置首页广告位', '中部卡位 1') },
  { ...HOME, note: 'hot', steps: tap('配置优选套餐', '+ 选择服务/套餐（多选）') },
  { ...HOME, note: 'notices', steps: tap('添加公告栏', '+ 添加公告') },
  { ...HOME, note: 'hall', steps: inHall('添加数据概览') },
  {
    path: '/branch/home-blocks',
    note: 'saved',
    reads: false,
    dark: false,
    steps: tap('添加商品推荐', '测试环境 保存'),
  },
  { path: '/admin/activities', empty: true },
  { path: '/branch/activities', reads: false, dark: false },
  { path: '/admin/coupons' },
  { path: '/branch/coupons', note: 'new', reads: false, dark: false, steps: tap('新建优惠券') },
]
