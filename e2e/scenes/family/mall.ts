import type { Page } from 'playwright-core'
import { type Levers, type Scene, tap } from '../../screens/scene'

const SOLD_OUT = 7

/** Fills the cart with the goods of the sample order 4, bought again. */
const fillCart = async (page: Page) => {
  const { origin } = new URL(page.url())
  await page.evaluate(async () => {
    const { token } = JSON.parse(localStorage.getItem('qinghe_auth_family')!)
    const headers = { authorization: `Bearer ${token}` }
    await fetch('/api/v1/mall/orders/4/rebuy', { method: 'POST', headers })
  })
  await page.goto(`${origin}/cart`)
}

/** Completes an order of which one line has sold out since. */
function completeOrder(levers: Levers) {
  const name = 'mall_orders'
  const order = levers.records(name).find(({ id }) => id === 4) as { items_snapshot?: object[] }
  const items_snapshot = [...order.items_snapshot!, { productId: SOLD_OUT, skuId: 1, quantity: 1 }]
  levers.changeRecord({ name, id: 4, changes: { status: 'completed', items_snapshot } })
}

const inCart = (note: string, ...taps: string[]): Scene => ({
  path: '/cart',
  note,
  stage: completeOrder,
  steps: (page) => fillCart(page).then(() => tap(...taps)(page)),
})

export const scenes: Scene[] = [
  { path: '/mall' },
  { path: '/mall?category=辅具租赁', note: 'one category, as a guest', as: null },
  { path: '/family/mall-product?id=1' },
  { path: '/family/mall-product?id=2', note: 'choosing', steps: tap('选择规格') },
  { path: `/family/mall-product?id=${SOLD_OUT}`, note: 'sold out' },
  { path: '/family/mall-product?id=999', note: 'gone' },
  { path: '/cart' },
  { path: '/cart', note: 'guest', as: null },
  inCart('filled'),
  inCart('editing', '编辑'),
  inCart('checkout', '去结算'),
  inCart('ordered', '去结算', '提交订单'),
  { path: '/family/mall-checkout' },
  { path: '/family/mall-addresses', empty: true },
  { path: '/family/mall-addresses?mode=select', note: 'editing', steps: tap('编辑') },
  { path: '/family/mall-addresses', note: 'region', steps: tap('编辑', '所在地区') },
  { path: '/family/mall-orders', empty: true },
  { path: '/family/mall-orders', note: 'paying', steps: tap('去支付') },
  { path: '/family/mall-order-detail?id=4' },
  { path: '/family/mall-order-detail?id=7', note: 'to pay' },
  { path: '/family/mall-order-detail?id=6', note: 'to ship' },
]
