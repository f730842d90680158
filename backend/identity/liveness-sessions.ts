import { randomInt, randomUUID } from 'node:crypto'
import type { LivenessSession } from '@/identity/liveness/liveness-requests'
import { Refusal } from '../core/answer'
import type { Account } from '../core/auth'
import { type Fields, trimmedText } from '../core/body'
import { MINUTE } from '../core/clock'
import { pick } from '../core/pick'
import { collection, type Db, type Row } from '../core/store'
import { uploadedFile } from '../files/uploaded-key'

export const ACTIONS = ['blink', 'nod', 'shake', 'open_mouth']
const ACTIONS_ASKED = 2
const LIFETIME = 30 * MINUTE

type Purpose = 'verify' | 'recheck'

interface Session extends Row, Required<LivenessSession> {
  accountId: number
  purpose: Purpose
  until: number
  /** The video that was accepted: the session takes no other. */
  videoKey?: string
}

const sessions = collection<Session>('liveness_sessions', ['sessionId'])
/** The videos that were used: each proves a living face once. */
const usedVideos = collection<Row & { key: string }>('liveness_videos', ['key'])

type Asking = { db: Db; caller: Account; now: number }

function someActions() {
  const left = [...ACTIONS]
  return Array.from({ length: ACTIONS_ASKED }, () => left.splice(randomInt(left.length), 1)[0]!)
}

export function openSession(
  { db, caller, now }: Asking,
  purpose: Purpose,
  actions = someActions(),
): LivenessSession {
  db(sessions).removeOldest(({ until }) => until <= now)
  const session = db(sessions).insert({
    sessionId: randomUUID(),
    accountId: caller.id,
    purpose,
    actions,
    digitCode: String(randomInt(10_000)).padStart(4, '0'),
    until: now + LIFETIME,
  })
  return pick(session, ['sessionId', 'actions', 'digitCode'])
}

/** The caller's session that a request names. It outlives refusals. */
export function sessionOf({ db, caller, now, body }: Asking & { body: Fields }, purpose: Purpose) {
  const sessionId = trimmedText(body.sessionId)
  const session = db(sessions).find({ sessionId, accountId: caller.id, purpose })
  if (session && now < session.until) return session
  throw new Refusal(400, 'LIVENESS_SESSION_EXPIRED', '核身会话已失效，请重新开始')
}

/** The key of the video that a request brings. */
export function freshVideo({ db, caller, body }: Asking & { body: Fields }) {
  const { key } = uploadedFile(db, caller.id, body.videoKey, 'video')
  if (db(usedVideos).find({ key })) {
    throw new Refusal(400, 'VIDEO_USED', '该视频已使用过，请重新录制')
  }
  return key
}

export function acceptVideo(db: Db, { id }: Session, videoKey: string) {
  db(usedVideos).insert({ key: videoKey })
  db(sessions).update(id, { videoKey })
}
