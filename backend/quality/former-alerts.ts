import type { AlertAction } from '@/console/quality/quality-types'
import type { Area } from '../core/platform'
import { serviceOrders } from '../orders/order-record'
import { type Alert, qcAlerts } from './alert-record'

/** How a former version kept what staff had decided. One that was handed to its city counted as done. */
type FormerAlert = Omit<Alert, 'status'> & {
  status: 'open' | AlertAction
  handled?: { by: string; at: number; note: string }
}

/** Reads the alerts of former versions as what they mean. */
export const formerAlerts: Area = {
  name: 'former-alerts',
  seedsAfter: ['orders'],
  seed(db) {
    for (const alert of db(qcAlerts).list() as FormerAlert[]) {
      const { id, order_id, type, status, handled } = alert
      // An activity ends by itself: none of its guests was served too long.
      if (type === 'service_overtime' && db(serviceOrders).get(order_id)?.session_id) {
        db(qcAlerts).remove(id)
      } else if (status !== 'open' && handled) {
        const steps = [...(alert.steps ?? []), { action: status, ...handled }]
        const changes = {
          handled: undefined,
          steps,
          status: status === 'transfer' ? 'open' : status,
        }
        db(qcAlerts).update(id, changes as Partial<Alert>)
      }
    }
  },
}
