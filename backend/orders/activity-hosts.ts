import { isBought, statusesThat } from '@/core/status/order-status'
import { type ActivitySession, activitySessions, isOver, startOf } from '../catalog/activities'
import type { Scene } from '../core/levers'
import { among, type Db } from '../core/store'
import { tell } from '../notices/notices'
import { movedText, type Session, sessionText, sessionTimeText } from './order-notices'
import { type OrderRecord, serviceOrders } from './order-record'

/** Who looks after an activity's guests: one caregiver for all guests of a session. */
export const hostOf = (db: Db, { session_id }: Pick<OrderRecord, 'session_id'>) =>
  db(activitySessions).get(session_id ?? 0)?.hostId

/** The sessions that a caregiver looks after and that are still to come or under way. */
export const hostedSessions = (db: Db, hostId: number, now: number) =>
  db(activitySessions)
    .list({ hostId }, (session) => !isOver(db, session, now))
    .sort((a, b) => startOf(a) - startOf(b))

/** Names the host of a session. She hears of it once, however many guests she is named for. */
export function nameHost(scene: Scene, sessionId: number, hostId: number) {
  const { db, now } = scene
  if (db(activitySessions).get(sessionId)!.hostId === hostId) return
  releaseHost(scene, sessionId, '已改由其他护理员负责')
  const session = db(activitySessions).update(sessionId, { hostId, host_lost_at: undefined })
  const content = `平台安排您负责${sessionText(session)}，请按时到场`
  tell(db, hostId, { type: 'order', topic: 'activity', title: '您有新的活动安排', content }, now)
}

/** Tells the host of a session, if it has one, that she need not come. */
export function releaseHost({ db, now }: Scene, sessionId: number, why: string) {
  const { hostId, ...session } = db(activitySessions).get(sessionId)!
  if (hostId === undefined) return
  db(activitySessions).update(sessionId, { hostId: undefined })
  const content = `${sessionText(session)}${why}，无需前往`
  tell(db, hostId, { type: 'order', topic: 'activity', title: '活动安排已取消', content }, now)
}

/** Takes a session from its host: staff have to name another. */
export function loseHost(scene: Scene, sessionId: number, why: string) {
  releaseHost(scene, sessionId, why)
  scene.db(activitySessions).update(sessionId, { host_lost_at: scene.now })
}

export function tellHostOfMove({ db, now }: Scene, before: ActivitySession, after: Session) {
  const content = `${movedText(before, after)}，请按时到场`
  tell(
    db,
    before.hostId!,
    { type: 'order', topic: 'activity', title: '活动安排有变', content },
    now,
  )
}

/** A guest has signed off: without any others who have paid nobody needs a host. */
export function releaseIdleHost(scene: Scene, { session_id }: OrderRecord) {
  const session = scene.db(activitySessions).get(session_id ?? 0)
  const status = among(statusesThat(isBought))
  const paid = session ? scene.db(serviceOrders).count({ session_id, status }) : 0
  if (session && session.booked_slots + paid === 0) {
    releaseHost(scene, session.id, '已无人报名')
  }
}

/**
 * Takes the sessions until then from a caregiver who may not work: staff have to name another. One
 * that has begun stays hers, as a service does. Gives the times of those taken.
 */
export function takeBackSessions(scene: Scene, hostId: number, until: number) {
  const { db, now } = scene
  const sessions = hostedSessions(db, hostId, now).filter(
    (one) => startOf(one) > now && startOf(one) < until,
  )
  for (const { id } of sessions) loseHost(scene, id, '已由平台重新安排')
  return sessions.map(sessionTimeText)
}
