import { isVisitAhead, statusesThat } from '@/core/status/order-status'
import { startOf } from '../catalog/activities'
import type { Account } from '../core/auth'
import type { Scene } from '../core/levers'
import { among } from '../core/store'
import { hostedSessions, hostNotice } from '../orders/activity-hosts'
import { sessionTimeText, tellStaff, visitText } from '../orders/order-notices'
import { serviceOrders } from '../orders/order-record'
import { shownNameOf } from './care-workers'

/**
 * Tells the dispatchers of what a caregiver still has ahead who may not come to it. It stays hers
 * until they decide.
 */
export function askForSubstitutes({ db, now }: Scene, account: Account, why: string) {
  const { id: caregiver_id } = account
  const title = `护理员${shownNameOf(account)}${why}，仍有服务待上门`
  const status = among(statusesThat(isVisitAhead))
  for (const order of db(serviceOrders).list({ caregiver_id, status })) {
    const asked = `${visitText(order)}上门，请确认是否改派`
    const key = `substitute-${order.id}`
    tellStaff(db, order, { title, why: asked, key, holderId: caregiver_id }, now)
  }
  for (const session of hostedSessions(db, caregiver_id, now)) {
    if (startOf(session) <= now) continue
    const guest = db(serviceOrders).find({ session_id: session.id, status: 'booked' })
    const asked = `${sessionTimeText(session)}的活动由她负责，请确认是否更换护理员`
    if (guest) tellStaff(db, guest, { title, why: asked, key: hostNotice(session.id) }, now)
  }
}
