import { clientOf } from '../client'
import { leaveInInbox } from '../console/inbox'
import { qcAlerts } from '../quality/alert-record'
import { formerAlerts } from '../quality/former-alerts'
import { foldedOptions, formerOrders } from './former-orders'
import { type OrderRecord, serviceOrders } from './order-record'
import {
  createOrderWorld,
  WAITING_FOR_CAREGIVER as OPEN,
  WAITING_FOR_VISIT as TAKEN,
  UNPAID,
} from './order-test-world'
import { pushes } from './pushes'

const HER = 3
const OTHER = 9
const at = (time: string) => `2026-05-01T${time}:00+08:00`

/** Orders, messages and alerts as the version before stored them, at 18:30 on the eve of the visits. */
function openFormer() {
  const world = createOrderWorld()
  const { backend } = world
  backend.levers.setClock(at('18:30'))
  const visit = { scheduled_date: '2026-05-02', scheduled_time: '15:00' }
  const placed = { event: 'created', created_at: at('09:00') }
  const paid = { event: 'paid', created_at: at('09:01') }
  const accepted = { event: 'accepted', created_at: at('09:02') }
  const former: Record<number, object> = {
    // Given back on the eve, after its alarm.
    [OPEN]: {
      ...visit,
      status: 'pending_dispatch',
      created_at: at('09:00'),
      events: [placed, paid, accepted],
      trail: [
        { event: '护理员退回订单', detail: '时间冲突', created_at: at('17:00') },
        { event: '临近上门仍无人接单，已提醒调度', created_at: at('18:00') },
      ],
      made: { pay: 0, giveBack: HER, alarm: 0 },
      declined: [{ by: HER, reason: '时间冲突' }],
      former_caregivers: [HER],
      was_rejected: true,
      push_ids: [],
    },
    // The family has moved it to when its caregiver is elsewhere.
    [TAKEN]: {
      ...visit,
      scheduled_date: '2026-05-09',
      status: 'pending_dispatch',
      caregiver_id: undefined,
      caregiver: undefined,
      events: [placed, paid, accepted],
      trail: [
        { event: '调度改派', detail: '原护理员 王秀兰', created_at: at('12:00') },
        { event: '家属改期', created_at: at('12:00') },
      ],
      made: { pay: 0, takeBack: 1, reschedule: 1 },
      former_caregivers: [HER],
      usual_caregiver_id: HER,
      push_ids: [],
    },
    // The next visit of a package, which nobody was asked for yet.
    [UNPAID]: {
      ...visit,
      scheduled_date: '2026-05-09',
      status: 'pending_dispatch',
      created_at: at('18:00'),
      events: [placed, paid],
      trail: undefined,
      made: undefined,
      series: { first_id: UNPAID, start: '2026-05-02', total: 4, brought_cents: 0 },
      usual_caregiver_id: OTHER,
    },
  }
  backend.transact((db) => {
    for (const [id, changes] of Object.entries(former)) {
      const cleared = { offer: undefined, trail: undefined, ...changes } as Partial<OrderRecord>
      db(serviceOrders).update(Number(id), cleared)
    }
    for (const push of db(pushes).list()) db(pushes).remove(push.id)
    const now = Date.parse(at('18:00'))
    const told = { kind: 'notice', boardKey: 'order', orderId: OPEN, title: '服务临近' } as const
    leaveInInbox({ db, now }, { ...told, key: `given-back-${OPEN}` })
    const alert = { order_id: TAKEN, city_id: 1, type: 'fence_out', at: now } as const
    const handled = { by: '严正', at: now, note: '请回访' }
    db(qcAlerts).insert({ ...alert, status: 'transfer', handled } as never)
    formerAlerts.seed!(db, {} as never)
    formerOrders.seed!(db, { now: Date.parse(at('18:30')) } as never)
  })
  return world
}

test('orders of the version before go on, with whom they have lost, and nobody is asked twice', async () => {
  const { backend, read } = openFormer()
  const hq = clientOf(backend, { username: 'hq' })
  const { items } = (await hq('GET', '/api/v1/admin/inbox?boardKey=order')).body
  const titles = items
    .filter(({ orderId }: { orderId?: number }) => [OPEN, TAKEN, UNPAID].includes(orderId ?? 0))
    .map(({ title }: { title: string }) => title)
  expect(titles).toEqual(['服务临近，尚无护理员接单'])
  expect(backend.levers.records('dispatch_pushes')).toEqual([])
  expect(await read(OPEN)).toMatchObject({
    was_rejected: true,
    dispatch_progress: { phase: 'hall' },
  })

  const candidates = (await hq('GET', `/api/v1/admin/orders/${TAKEN}/candidates`)).body
  expect(candidates.find(({ id }: { id: number }) => id === HER)).toMatchObject({ had_it: true })
  const { events } = (await hq('GET', `/api/v1/admin/orders/${OPEN}`)).body
  expect(events.map(({ event }: { event: string }) => event)).toEqual([
    '家属下单',
    '支付成功',
    '护理员接单',
    '护理员退回订单',
  ])
  const city = clientOf(backend, { username: 'chengdu' })
  const { rows } = (await city('GET', '/api/v1/admin/qc/alerts?status=open')).body
  expect(rows).toContainEqual(expect.objectContaining({ type: 'fence_out', handed_over: true }))
})

test('a package of the version before is offered to who came each week', async () => {
  const { backend } = openFormer()
  await backend.fetch(new Request('http://localhost/api/v1/meta/brand'))
  const next = backend.transact((db) => db(serviceOrders).get(UNPAID)!)
  expect([next.series?.caregiver_ids, next.caregiver_id]).toEqual([[OTHER], OTHER])
})

test('chosen options that stood in the description of an item stand beside it', async () => {
  const { backend, read } = createOrderWorld()
  const { items_snapshot } = await read(OPEN)
  const bath = { id: 1, name: '上门助浴' }
  const description = '已选床上助浴、修剪指甲；水温全程监测；含浴后护肤'
  const items = [
    { ...bath, description },
    { ...bath, description: '已选浴室淋浴' },
  ]
  backend.transact((db) => {
    const [kept] = items_snapshot
    db(serviceOrders).update(OPEN, { items_snapshot: [...items, kept] })
    foldedOptions.seed!(db, {} as never)
  })
  expect((await read(OPEN)).items_snapshot).toEqual([
    { ...bath, options: ['床上助浴', '修剪指甲'], description: '水温全程监测；含浴后护肤' },
    { ...bath, options: ['浴室淋浴'] },
    items_snapshot[0],
  ])
})
