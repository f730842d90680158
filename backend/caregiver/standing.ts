import type { CaregiverMe } from '@/caregiver/work/caregiver-me'
import type { Standing } from '@/caregiver/work/caregiver-order'
import { Refusal } from '../core/answer'
import { type Account, accounts } from '../core/auth'
import { HOUR } from '../core/clock'
import type { Scene } from '../core/levers'
import type { Area } from '../core/platform'
import { collection, type Db, type Row } from '../core/store'
import { servedAt } from '../location/cities'
import { scoreOf } from './behavior-score'
import { workerOf } from './care-workers'

/** What decides whether a caregiver gets to work, under the account's id. */
interface WorkState extends Row {
  isOnline?: boolean
  /** The names of required qualifications that are not approved. */
  missingRequired?: string[]
  livenessDue?: boolean
  /** Has to show her face before she works, and again when that is some hours ago. */
  faceDue?: boolean
  facePassedAt?: number
}

const workStates = collection<WorkState>('caregiver_work_states')

const FACE_VALID_HOURS = 12

export const workStateOf = (db: Db, id: number) => ({
  isOnline: false,
  missingRequired: [],
  ...db(workStates).get(id),
})

const change = (db: Db, id: number, changes: Omit<WorkState, 'id'>) =>
  db(workStates).put({ ...db(workStates).get(id), ...changes, id })

/** Whoever is not logged in as a caregiver looks around as a guest. */
export function standingOf(caller: Account | undefined): Standing {
  if (caller?.role !== 'caregiver') return { guest: true, canAccept: false }
  const { status, idVerified = false } = caller.profile
  return { guest: false, idVerified, status, canAccept: idVerified && status === 'approved' }
}

export const mayTakeOrders = (db: Db, caller: Account | undefined): caller is Account =>
  standingOf(caller).canAccept === true &&
  workStateOf(db, caller!.id).missingRequired.length === 0 &&
  !scoreOf(db, caller!.id).dispatch_blocked

/** The city in which a caregiver was taken on. */
export function cityIdOf(db: Db, accountId: number) {
  const worker = workerOf(db, accountId)
  return worker && servedAt(db, worker)?.opened?.id
}

function owesFaceCheck(db: Db, id: number, now: number) {
  const { faceDue, facePassedAt = 0 } = workStateOf(db, id)
  return faceDue === true && now >= facePassedAt + FACE_VALID_HOURS * HOUR
}

export function refuseWithoutFaceCheck(db: Db, { id }: Account, now: number) {
  if (!owesFaceCheck(db, id, now)) return
  const faceGate = { validHours: FACE_VALID_HOURS }
  throw new Refusal(403, 'FACE_GATE_REQUIRED', '为保障老人安全，请先确认是您本人', { faceGate })
}

function refuseUnapproved(caller: Account) {
  const { idVerified, canAccept } = standingOf(caller)
  if (!idVerified) throw new Refusal(403, 'NOT_VERIFIED', '请先完成实名认证')
  if (!canAccept) throw new Refusal(403, 'NOT_APPROVED', '资质审核通过后才能接单')
}

/** Refuses whom `mayTakeOrders` does not let, with the reason. */
export function refuseBarred(db: Db, caller: Account) {
  refuseUnapproved(caller)
  if (scoreOf(db, caller.id).dispatch_blocked) {
    throw new Refusal(403, 'DISPATCH_BLOCKED', '行为分过低，接单权限已被冻结，请联系客服')
  }
  const { missingRequired } = workStateOf(db, caller.id)
  if (missingRequired.length > 0) {
    throw new Refusal(403, 'QUALIFICATION_MISSING', `请先完善资质：${missingRequired.join('、')}`)
  }
}

/** Refuses a caregiver who may take no order at all, or none before she has shown her face. */
export function refuseUnfit(db: Db, caller: Account, now: number) {
  refuseBarred(db, caller)
  if (workStateOf(db, caller.id).livenessDue) {
    throw new Refusal(403, 'LIVENESS_RECHECK_REQUIRED', '定期活体复检已到期，完成后才能继续接单')
  }
  refuseWithoutFaceCheck(db, caller, now)
}

export const standing: Area = {
  name: 'caregiver-standing',
  routes(api) {
    api.get('/api/v1/caregiver/me', 'caregiver', ({ db, caller, now }): CaregiverMe => {
      const { realName, nickname, status, idVerified = false } = caller.profile
      return {
        id: caller.id,
        name: realName,
        nickname,
        status,
        id_verified: idVerified,
        face_check_status: idVerified && !owesFaceCheck(db, caller.id, now) ? 'passed' : 'none',
        city_id: cityIdOf(db, caller.id) ?? null,
      }
    })

    api.put('/api/v1/caregiver/online', 'caregiver', ({ db, caller, body: { online } }) => {
      if (typeof online !== 'boolean') throw new Refusal(400, 'BAD_FIELD', '参数格式不正确')
      if (online) refuseUnapproved(caller)
      change(db, caller.id, { isOnline: online })
      return { ok: true, online }
    })

    // No academy has set an exam yet.
    api.get('/api/v1/caregiver/exams', 'public', () => ({ exams: [] }))
  },
  seedsAfter: ['login'],
  seed(db) {
    const account = db(accounts).find({ role: 'caregiver', phone: '13800000103' })
    if (account) change(db, account.id, { faceDue: true })
  },
}

function caregiverWith(db: Db, phone: string) {
  const account = db(accounts).find({ role: 'caregiver', phone })
  if (!account) throw new Error(`No caregiver with the phone ${phone}`)
  return account
}

type Changes = { phone: string } & Omit<WorkState, 'id' | 'facePassedAt'>

/** Plays the reviewers, … */
export function setCaregiver({ db }: Scene, { phone, ...changes }: Changes) {
  const anew = changes.faceDue ? { facePassedAt: undefined } : {}
  change(db, caregiverWith(db, phone).id, { ...changes, ...anew })
}

/** … and the face check. */
export function passFaceCheck({ db, now }: Scene, { phone }: { phone: string }) {
  change(db, caregiverWith(db, phone).id, { facePassedAt: now })
}
