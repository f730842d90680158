import { isAccepted } from '@/core/status/order-status'
import { readConfigs } from '../console/configs'
import { MINUTE } from '../core/clock'
import type { Db } from '../core/store'
import { OVERTIME } from './dispatch-settings'
import { bookedMinutes, isHospitals, latestVisitTime, type OrderRecord } from './order-record'

/** The time that a caregiver who has just accepted needs for the way. */
const WAY = 30 * MINUTE
/** Buses are late: staff hear of a visit only so long after its hour. */
const PATIENCE = 15 * MINUTE
/** How long a report may take after the service. */
const REPORTING = 120 * MINUTE

/**
 * When staff have to see to a visit that somebody has taken on, in ms: nobody came, nobody began, or
 * what was begun was never brought to its end. Nothing for all other orders.
 */
export function stalledAt(db: Db, order: OrderRecord): number | undefined {
  const { status, start_time, paused_ms = 0, resumed_at, end_time, events } = order
  if (status === 'in_service') {
    if (end_time) {
      return Math.max(Date.parse(end_time), Date.parse(resumed_at ?? end_time)) + REPORTING
    }
    const { service_overtime_ratio } = readConfigs(db, OVERTIME)
    const longest = bookedMinutes(order) * service_overtime_ratio * MINUTE
    return Date.parse(start_time ?? '') + paused_ms + longest
  }
  if (!isAccepted(order) && !(status === 'pending_dispatch' && isHospitals(order))) return undefined
  const lastStep = Date.parse(events.at(-1)?.created_at ?? order.created_at)
  return Math.max(latestVisitTime(order), lastStep + WAY) + PATIENCE
}

export const isStalled = (db: Db, order: OrderRecord, now: number) =>
  (stalledAt(db, order) ?? Number.POSITIVE_INFINITY) < now
