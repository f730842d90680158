import type { HospitalWorkbench } from '@/hospital/home/workbench-types'
import { isCalledOff, isOver } from '@/hospital/orders/work-order-status'
import { localDate } from '../core/clock'
import type { Rights } from '../core/guard'
import { yuan } from '../core/money'
import type { Area } from '../core/platform'
import { serviceOrders } from '../orders/order-record'
import { countIn, keptCents, qualityCounters, worksOf } from './figures'

const ofCode = (code: string): Rights => ({ codes: [code] })

/** The figures of a hospital's home: to each account those that its pages would show it. */
export const hospitalWorkbench: Area = {
  name: 'hospital-workbench',
  routes(api) {
    api.get('/api/v1/hospital/workbench', { codes: [] }, (call): HospitalWorkbench => {
      const { db, now, may } = call
      const all = worksOf(call)
      const works = all.filter((work) => !isCalledOff(work))
      const isToday = ({ order_id }: (typeof works)[number]) =>
        db(serviceOrders).get(order_id)?.scheduled_date === localDate(now)
      const open = works.filter((work) => !isOver(work))
      return {
        ...(may(ofCode('medical.order.view')) && {
          today: works.filter(isToday).length,
          toDispatch: countIn(works, 'pending_dispatch'),
        }),
        ...(may(ofCode('medical.quality.view')) && {
          toCheck: qualityCounters(db, all, now).pending,
        }),
        ...(may(ofCode('medical.settlement.view')) && {
          underWay: yuan(open.reduce((sum, work) => sum + keptCents(db, work), 0)),
        }),
      }
    })
  },
}
