import type { createBackend } from '@backend/backend'
import type { Page } from 'playwright-core'
import type { Flavor } from '../../scripts/build'

export type Levers = ReturnType<typeof createBackend>['levers']

/** A screen, or one moment of it, as it is photographed and checked. */
export interface Scene {
  /** The address, with its query. */
  path: string
  /** Tells apart the scenes of one path. */
  note?: string
  /** Who is logged in, where it is not the app's usual sample person; `null` for nobody. */
  as?: string | null
  /** It reads from the backend, and so is also seen loading and failed. */
  reads?: true
  /** It is also seen by somebody who has nothing yet. */
  empty?: true
  stage?(levers: Levers): void
  /** What is done once it is open. */
  steps?(page: Page): Promise<unknown>
  /** The name of its picture in the README. */
  readme?: string
}

export const PEOPLE = {
  family: { usual: '13800000001', newcomer: '13800000002' },
  caregiver: { usual: '13800000101', newcomer: '13800000104' },
} satisfies Record<Flavor, object>

const tap =
  (...names: string[]) =>
  async (page: Page) => {
    for (const name of names) await page.getByRole('button', { name }).first().click()
  }

type Move = Parameters<Levers['playOrder']>[0]['move']

/** Plays the sample order 4, which its caregiver has accepted, further. */
const play =
  (...moves: Move[]) =>
  (levers: Levers) => {
    for (const move of moves) levers.playOrder({ id: 4, move, undone: true })
  }

const online = (levers: Levers) =>
  levers.setCaregiver({ phone: PEOPLE.caregiver.usual, isOnline: true })

const family: Scene[] = [
  { path: '/', reads: true, readme: 'home' },
  { path: '/', note: 'guest', as: null },
  { path: '/', note: 'cities', steps: tap('城市：') },
  { path: '/family/services', reads: true },
  { path: '/family/search' },
  {
    path: '/family/search',
    note: 'found',
    async steps(page) {
      await page.getByRole('textbox').or(page.getByRole('searchbox')).fill('助浴')
      await page.keyboard.press('Enter')
    },
  },
  { path: '/family/category?categoryId=1', reads: true },
  { path: '/family/category?categoryId=2', note: 'medical' },
  { path: '/family/category?categoryId=6', note: 'activities' },
  { path: '/family/booking?itemIds=24,28', reads: true, empty: true },
  { path: '/family/packages', reads: true },
  { path: '/family/package?id=1', reads: true },
  { path: '/family/activity?itemId=90', reads: true },
  { path: '/family/consult?key=consult-legal' },
  { path: '/family/elders', reads: true, empty: true },
  { path: '/family/elders', note: 'new', steps: tap('+ 建档') },
  { path: '/family/addresses', reads: true, empty: true },
  { path: '/family/addresses', note: 'new', steps: tap('+ 添加') },
  { path: '/family/order-pay?id=6', reads: true },
  { path: '/family/pay-result?status=success&orderId=5&orderNo=P20260601&amount=168&method=wx' },
  { path: '/family/pay-result?status=fail&orderId=6&amount=60&method=alipay', note: 'not paid' },
  { path: '/orders', reads: true, empty: true },
  { path: '/orders', note: 'guest', as: null },
  { path: '/family/order-detail?id=6', note: 'to pay', reads: true },
  { path: '/family/order-detail?id=5', note: 'open' },
  { path: '/family/order-detail?id=5', note: 'cancelling', steps: tap('取消') },
  { path: '/family/order-detail?id=4', note: 'complaint', steps: tap('投诉', '继续') },
  { path: '/family/order-detail?id=4', note: 'rescheduling', steps: tap('改期') },
  { path: '/family/order-detail?id=4', note: 'accepted', readme: 'order' },
  { path: '/family/order-detail?id=4', note: 'in service', stage: play('arrive', 'start') },
  {
    path: '/family/order-detail?id=4',
    note: 'to sign',
    stage: play('arrive', 'start', 'end', 'complete'),
  },
  { path: '/family/order-detail?id=1', note: 'signed' },
  { path: '/family/order-detail?id=2', note: 'cancelled' },
  { path: '/review-edit?type=service&orderId=3&itemName=上门助浴' },
  { path: '/family/reviews', reads: true, empty: true },
  { path: '/notifications', reads: true, empty: true },
  { path: '/family/order-center' },
  { path: '/family/benefits' },
  { path: '/family/coupons', reads: true, empty: true },
  { path: '/family/coupons', note: 'centre', steps: tap('领券中心') },
  { path: '/family/invoices', reads: true },
  { path: '/family/invoices', note: 'new', steps: tap('新增') },
  { path: '/family/pay-methods', reads: true },
  { path: '/family/pay-methods', note: 'new', steps: tap('添加支付方式') },
  { path: '/family/pay-contract' },
  { path: '/family-login', as: null },
  { path: '/family-quick-login', as: null },
  { path: '/forgot-password', as: null },
  { path: '/family/bind-phone' },
  { path: '/family/change-phone' },
  { path: '/scan-login?token=old' },
  { path: '/auth-callback?error=授权已取消', as: null },
  { path: '/mall', note: 'not built yet' },
  { path: '/nowhere' },
]

const TRIP = '/caregiver/order-execute?id='

const caregiver: Scene[] = [
  { path: '/hall', reads: true, empty: true, stage: online, readme: 'hall' },
  { path: '/hall', note: 'offline' },
  { path: '/hall', note: 'rejecting', steps: tap('拒单') },
  { path: '/hall', note: 'guest', as: null },
  { path: '/hall', note: 'not verified', as: '13800000102' },
  { path: '/caregiver/grab-hall', reads: true, empty: true, stage: online },
  {
    path: '/dispatch',
    reads: true,
    empty: true,
    stage: (levers) => {
      online(levers)
      levers.playOrder({ id: 5, move: 'assign' })
    },
  },
  { path: '/appointments', reads: true, empty: true, stage: online },
  { path: `${TRIP}5`, note: 'open', stage: online },
  { path: `${TRIP}4`, note: 'on the way', reads: true },
  { path: `${TRIP}4`, note: 'arrived', stage: play('arrive') },
  { path: `${TRIP}4`, note: 'starting', stage: play('arrive'), steps: tap('开始服务') },
  { path: `${TRIP}4`, note: 'in service', stage: play('arrive', 'start') },
  { path: `${TRIP}4`, note: 'reporting', stage: play('arrive', 'start'), steps: tap('子项目填报') },
  { path: `${TRIP}3`, note: 'completed' },
  { path: '/earnings', reads: true, empty: true },
  { path: '/earnings', note: 'withdrawing', steps: tap('申请提现') },
  { path: '/caregiver/map', reads: true, stage: online },
  { path: '/caregiver/notifications', reads: true, empty: true },
  { path: '/caregiver/listen-rules', reads: true },
  { path: '/caregiver/behavior-score', reads: true, empty: true },
  { path: '/caregiver/care-plans', reads: true, empty: true },
  { path: '/caregiver/insurance' },
  { path: '/caregiver-login', as: null },
  { path: '/caregiver-quick-login', as: null },
  { path: '/caregiver/agreements', reads: true },
  { path: '/caregiver/face-verify', as: '13800000103' },
  { path: '/caregiver/bind-phone' },
  { path: '/caregiver/change-phone' },
]

export const SCENES: Record<Flavor, Scene[]> = { family, caregiver }

/** Paths that only lead on to another one. */
export const REDIRECTS = ['/caregiver-app', '/caregiver/home', '/family/home', '/me']
