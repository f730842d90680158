import type { AlertAction, AlertType } from '@/console/quality/quality-types'
import { collection, type Db, type Row } from '../core/store'
import type { OrderRecord } from '../orders/order-record'

export interface Alert extends Row {
  order_id: number
  city_id?: number
  /** Who had the order then. */
  caregiver_id?: number
  type: AlertType
  status: 'open' | AlertAction
  at: number
  handled?: { by: string; at: number; note: string }
}

export const qcAlerts = collection<Alert>('qc_alerts', ['order_id', 'city_id', 'status', 'type'])

/** Raises an alert, once for an order and a type: one that was handled does not come back. */
export function raiseAlert(db: Db, order: OrderRecord, type: AlertType, at: number) {
  const { id: order_id, city_id, caregiver_id } = order
  if (db(qcAlerts).find({ order_id, type })) return
  db(qcAlerts).insert({ order_id, city_id, caregiver_id, type, status: 'open', at })
}
