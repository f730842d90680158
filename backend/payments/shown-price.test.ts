import { activitySessions } from '../catalog/activities'
import { catalogItems } from '../catalog/items'
import { servicePackages } from '../catalog/packages'
import { videoCourses } from '../content/course-record'
import type { Db } from '../core/store'
import { createOrderWorld, RECEIVER, UNPAID } from '../orders/order-test-world'

const WHO = { elderId: 1, addressId: 1, agreedAgreement: true, elderCondition: '高血压' }
const itemNamed = (db: Db, name: string) => db(catalogItems).find({ name })!.id

/** Everything that a family pays for: where it is bought, and with what. */
const PURCHASES: Record<string, (db: Db) => [path: string, wish: object]> = {
  'a visit': (db) => [
    'orders',
    {
      ...WHO,
      itemIds: [itemNamed(db, '足部护理')],
      elderIds: [1],
      scheduledDate: '2026-05-06',
      scheduledTime: '10:00',
    },
  ],
  'a package': (db) => {
    const packageId = db(servicePackages).find({ name: '每周安心照护套餐' })!.id
    const first = { firstDate: '2026-05-02', firstTime: '09:00' }
    return ['orders/package', { ...WHO, ...first, packageId, mode: 'monthly' }]
  },
  'an activity': (db) => {
    const itemId = itemNamed(db, '社区书法歌唱活动')
    const sessionId = db(activitySessions).list({ itemId, cityId: 1 })[1]!.id
    return ['orders/activity', { ...WHO, itemId, sessionId, participantCount: 1 }]
  },
  housekeeping: (db) => [
    'orders/housekeeping',
    {
      ...WHO,
      itemId: itemNamed(db, '日常保洁（2小时）'),
      scheduledDate: '2026-05-12',
      scheduledTime: '09:00-12:00',
    },
  ],
  goods: () => ['mall/orders', { items: [{ productId: 4, skuId: 1, quantity: 1 }] }],
  'a course': (db) => [
    `family/pay/video/${db(videoCourses).find({ price_mode: 'once' })!.id}`,
    { channel: 'wechat' },
  ],
  'a membership': () => ['family/pay/subscription', { plan: 'year', channel: 'wechat' }],
  'an order that waits for its payment': () => ['pay/wechat/create', { orderId: UNPAID }],
}

test.each(Object.entries(PURCHASES))(
  'nothing is bought at another price than was shown: %s',
  async (_, purchase) => {
    const { backend, ask } = createOrderWorld()
    const [path, wish] = backend.transact(purchase)
    const addressId = path.startsWith('mall')
      ? (await ask('POST', '/api/v1/mall/addresses', { body: RECEIVER })).body.id
      : 1
    const buyAt = (clientTotal: number) =>
      ask('POST', `/api/v1/${path}`, { body: { addressId, ...wish, clientTotal } })
    const made = () =>
      ['service_orders', 'mall_orders', 'payments'].map((name) => backend.levers.records(name))
    const before = made()

    const refused = await buyAt(0.01)
    expect([refused.status, refused.body.code]).toEqual([409, 'PRICE_CHANGED'])
    expect(made()).toEqual(before)
    const [, price] = /最新应付 ¥([\d.]+)/.exec(refused.body.error) ?? []
    expect((await buyAt(Number(price))).status).toBe(200)
    expect(made()).not.toEqual(before)
  },
)

/** What the page reads of an offer, and what else it may be by the time it is ordered. */
const OFFERS: Record<string, (db: Db) => [path: string, change: () => unknown]> = {
  'a visit': (db) => [
    'catalog/items?cityId=1',
    () => db(catalogItems).update(itemNamed(db, '足部护理'), { duration_min: 20 }),
  ],
  'a package': (db) => [
    'catalog/packages?cityId=1',
    () => {
      const { id } = db(servicePackages).find({ name: '每周安心照护套餐' })!
      db(servicePackages).update(id, { times: 3 })
    },
  ],
  'an activity': (db) => {
    const itemId = itemNamed(db, '社区书法歌唱活动')
    const { id } = db(activitySessions).list({ itemId, cityId: 1 })[1]!
    const path = `catalog/activities/sessions?itemId=${itemId}&cityId=1`
    return [path, () => db(activitySessions).update(id, { session_time: '16:00' })]
  },
  housekeeping: (db) => {
    const id = itemNamed(db, '日常保洁（2小时）')
    return [
      `housekeeping/items/${id}?cityId=1`,
      () => db(catalogItems).update(id, { description: '只扫地' }),
    ]
  },
}

test.each(Object.entries(OFFERS))(
  'nothing else is bought than was shown, also at the same price: %s',
  async (kind, offer) => {
    const { backend, ask } = createOrderWorld()
    const [path, wish] = backend.transact(PURCHASES[kind]!)
    const { itemId, itemIds, packageId, sessionId } = wish as Record<string, number> & {
      itemIds?: number[]
    }
    const id = sessionId ?? packageId ?? itemId ?? itemIds?.[0]
    const shown = async () => {
      const { body } = await ask('GET', `/api/v1/${backend.transact(offer)[0]}`)
      const list = body.list ?? body.sessions ?? [body]
      return list.find((one: { id: number }) => one.id === id).version
    }
    const buy = (version: string) =>
      ask('POST', `/api/v1/${path}`, {
        body: { addressId: 1, ...wish },
        headers: { 'if-match': version },
      })
    const old = await shown()
    backend.transact((db) => offer(db)[1]())
    expect((await buy(old)).body.code).toBe('OUTDATED')
    expect((await buy(await shown())).status).toBe(200)
  },
)
