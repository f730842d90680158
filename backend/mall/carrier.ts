import type { ParcelTrace } from '@/mall/mall-order'
import { HOUR, localTime, minuteOf } from '../core/clock'
import type { Area } from '../core/platform'
import { assertTestSystem, escaped, testPage } from '../meta/test-page'
import { type MallOrderRecord, mallOrders } from './order-record'

const DELIVERED = '快件已签收'

/** The way of a parcel, by the hours since its shipping. */
const WAY = [
  [0, '商家已发货，等待快递揽收'],
  [2, '快递已揽收'],
  [12, '快件运输中，正发往目的地转运中心'],
  [36, '快件已到达配送站，快递员正在派送'],
  [44, DELIVERED],
] as const

/** The traces of a parcel by now. One whose receipt the family confirms early has arrived then. */
export function tracesOf({ shipped_at, received_at }: MallOrderRecord, now: number): ParcelTrace[] {
  if (shipped_at === undefined) return []
  const traces = WAY.filter(([hours]) => shipped_at + hours * HOUR <= (received_at ?? now)).map(
    ([hours, text]) => ({ time: localTime(shipped_at + hours * HOUR), text }),
  )
  return received_at === undefined || traces.length === WAY.length
    ? traces
    : [...traces, { time: localTime(received_at), text: DELIVERED }]
}

/** Stands in for a carrier's tracking page. Anybody may ask: it names no person and no place. */
export const carrier: Area = {
  name: 'carrier',
  routes(api) {
    api.get('/api/v1/carrier/result.jsp', 'public', ({ db, query, now }) => {
      assertTestSystem()
      const tracking_no = query.get('nu') ?? ''
      const order = tracking_no ? db(mallOrders).last({ tracking_no }) : undefined
      const lines = (order ? tracesOf(order, now) : [])
        .map(({ time, text }) => `<p>${text}<br>${minuteOf(time)}</p>`)
        .reverse()
      return testPage({
        title: '测试环境快递查询',
        body: `<p>快递单号 ${escaped(tracking_no)}</p>${lines.join('') || '<p>暂无物流轨迹</p>'}`,
      })
    })
  },
}
