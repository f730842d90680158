import type { LivenessRecheckStatus } from '@/caregiver/verify/recheck/recheck-requests'
import { caregiverWith, changeRecord, recordOf } from '../caregiver/record'
import { Refusal } from '../core/answer'
import { DAY, localTime } from '../core/clock'
import type { Scene } from '../core/levers'
import type { Area } from '../core/platform'
import { collection, type Db, type Row } from '../core/store'
import { acceptVideo, freshVideo, openSession, sessionOf } from './liveness-sessions'

const PATH = '/api/v1/caregiver/liveness/recheck'
const INTERVAL = 5
const TIME_GIVEN = DAY

/** A submitted video, and what its reviewer has said of it. */
interface Recheck extends Row {
  accountId: number
  videoKey: string
  actions: string[]
  status: 'pending' | 'approved' | 'rejected'
  reason?: string
  at: number
}

const rechecks = collection<Recheck>('liveness_rechecks', ['accountId'])

/** The liveness check that falls due every few orders. A person reviews it. */
export const livenessRechecks: Area = {
  name: 'liveness-rechecks',
  routes(api) {
    api.get(`${PATH}/status`, 'caregiver', ({ db, caller }) => statusOf(db, caller.id))

    api.post(`${PATH}/session`, 'caregiver', (call) => {
      refuseNeedless(call.db, call.caller.id)
      return openSession(call, 'recheck')
    })

    api.post(`${PATH}/submit`, 'caregiver', (call) => {
      const { db, caller, now } = call
      const session = sessionOf(call, 'recheck')
      if (session.videoKey) return { ok: true }
      refuseNeedless(db, caller.id)
      const videoKey = freshVideo(call)
      acceptVideo(db, session, videoKey)
      const { actions } = session
      db(rechecks).insert({ accountId: caller.id, videoKey, actions, status: 'pending', at: now })
      changeRecord(db, caller.id, { livenessInReview: true })
      return { ok: true }
    })
  },
}

function statusOf(db: Db, accountId: number): LivenessRecheckStatus {
  const state = recordOf(db, accountId)
  const { livenessDue = false, ordersSinceRecheck = 0, recheckDueAt, facePassedAt = 0 } = state
  const last = db(rechecks).last({ accountId })
  const approvedAt = db(rechecks).last({ accountId, status: 'approved' })?.at ?? 0
  const verifiedAt = Math.max(approvedAt, facePassedAt)
  return {
    passedOrders: ordersSinceRecheck,
    interval: INTERVAL,
    required: livenessDue,
    pendingReview: state.livenessInReview ?? false,
    lastVerifiedAt: verifiedAt ? localTime(verifiedAt) : undefined,
    ...(livenessDue && {
      reason: last?.status === 'rejected' ? `上次复检未通过：${last.reason}` : '定期活体复检已到期',
      deadline: recheckDueAt ? localTime(recheckDueAt + TIME_GIVEN) : undefined,
    }),
  }
}

function refuseNeedless(db: Db, accountId: number) {
  const { required, pendingReview } = statusOf(db, accountId)
  if (pendingReview) throw new Refusal(409, 'RECHECK_PENDING', '复检视频正在审核中，请耐心等待')
  if (!required) throw new Refusal(409, 'RECHECK_NOT_DUE', '当前无需活体复检')
}

/** For each order that a caregiver has completed herself. */
export function countForRecheck(db: Db, accountId: number, now: number) {
  const { ordersSinceRecheck = 0, livenessDue } = recordOf(db, accountId)
  const fallsDue = !livenessDue && ordersSinceRecheck + 1 >= INTERVAL
  changeRecord(db, accountId, {
    ordersSinceRecheck: ordersSinceRecheck + 1,
    ...(fallsDue && { livenessDue: true, recheckDueAt: now }),
  })
}

/** Plays the reviewer: with a `reason` the video is rejected. */
export function decideRecheck(
  { db }: Scene,
  { phone, reason }: { phone: string; reason?: string },
) {
  const accountId = caregiverWith(db, phone).id
  const waiting = db(rechecks).last({ accountId, status: 'pending' })
  if (!waiting) throw new Error(`No re-check of ${phone} waits for a reviewer`)
  db(rechecks).update(waiting.id, { status: reason ? 'rejected' : 'approved', reason })
  changeRecord(db, accountId, { livenessInReview: false })
  if (reason) return
  changeRecord(db, accountId, {
    livenessDue: false,
    ordersSinceRecheck: 0,
    recheckDueAt: undefined,
  })
}
