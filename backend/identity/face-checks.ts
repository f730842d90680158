import { randomUUID } from 'node:crypto'
import type { FaceCount, FaceLicense, FaceTrigger } from '@/caregiver/verify/face-requests'
import { FACEID_MAX_FAIL_ATTEMPTS } from '@/core/limits'
import { readConfigs } from '../console/configs'
import { ownOr404, Refusal } from '../core/answer'
import { choiceField } from '../core/body'
import { localDate, localTime, MINUTE } from '../core/clock'
import { SWITCH } from '../core/config-keys'
import type { Area } from '../core/platform'
import { collection, type Db, type Row } from '../core/store'
import { isProduction } from '../meta/env'
import { serviceOrders } from '../orders/order-record'

const TRIGGERS: FaceTrigger[] = ['register', 'service_start', 'service_end']
const RESULTS = ['passed', 'failed', 'skipped'] as const
const LICENSE_LIFETIME = 10 * MINUTE

interface License extends Row {
  accountId: number
  trigger: FaceTrigger
  nonce: string
  until: number
}

/** What a phone has reported of a check. It is the phone's word: it opens no gate. */
interface FaceCheck extends Row {
  accountId: number
  trigger: FaceTrigger
  result: (typeof RESULTS)[number]
  order_id?: number
  reason?: string
  verifyId?: string
  created_at: string
}

const licenses = collection<License>('face_licenses')
const checks = collection<FaceCheck>('face_checks')

const TRUST = { face_verify_trust_client: { default: false, shape: SWITCH } }

const trustsPhones = (db: Db) => !isProduction() && readConfigs(db, TRUST).face_verify_trust_client

/** The face checks at registration and at both ends of a service. */
export const faceChecks: Area = {
  name: 'face-checks',
  configKeys: TRUST,
  routes(api) {
    api.post('/api/v1/face/license', 'caregiver', (call): FaceLicense => {
      const { db, caller, now, body, request } = call
      const whose = {
        accountId: caller.id,
        trigger: triggerOf(body.trigger),
      }
      if (countOf(db, whose, now).locked) {
        throw new Refusal(423, 'FACE_LOCKED', '今日核身失败次数已达上限，请联系客服')
      }
      for (const { id } of db(licenses).list(({ until }) => until <= now)) db(licenses).remove(id)
      const nonce = randomUUID()
      db(licenses).insert({ ...whose, nonce, until: now + LICENSE_LIFETIME })
      return { nonce, licenseUrl: new URL(`/face-license/${nonce}`, request.url).href }
    })

    api.get('/api/v1/face/status', 'caregiver', ({ db, caller, now, query }) => {
      const trigger = triggerOf(query.get('trigger'))
      return countOf(db, { accountId: caller.id, trigger }, now)
    })

    api.post('/api/v1/face/verify-result', 'caregiver', ({ db, caller, now, body }) => {
      const whose = {
        accountId: caller.id,
        trigger: triggerOf(body.trigger),
      }
      const result = choiceField(body.result, RESULTS, '参数 result 缺失或格式不正确')
      const order =
        body.targetId == null
          ? undefined
          : ownOr404(
              db(serviceOrders).get(Number(body.targetId)),
              ({ caregiver_id }) => caregiver_id === caller.id,
            )
      // A check is skipped for want of a licence; every other one uses its licence up.
      if (result !== 'skipped') {
        const license = db(licenses).find({ ...whose, nonce: String(body.nonce) })
        if (license && license.until > now) db(licenses).remove(license.id)
        else if (!trustsPhones(db)) {
          throw new Refusal(400, 'BAD_NONCE', '核身凭证已失效，请重新核验')
        }
      }
      db(checks).insert({
        ...whose,
        result,
        order_id: order?.id,
        reason: shortText(body.reason),
        verifyId: shortText(body.verifyId),
        created_at: localTime(now),
      })
      return countOf(db, whose, now)
    })
  },
}

/** Today's failures. */
function countOf(db: Db, whose: Pick<FaceCheck, 'accountId' | 'trigger'>, now: number): FaceCount {
  const today = localDate(now)
  const attempts = db(checks)
    .list({ ...whose, result: 'failed' })
    .filter(({ created_at }) => created_at.startsWith(today)).length
  return { attempts, locked: attempts >= FACEID_MAX_FAIL_ATTEMPTS }
}

const triggerOf = (sent: unknown) => choiceField(sent, TRIGGERS, '参数 trigger 缺失或格式不正确')

const shortText = (value: unknown) => (typeof value === 'string' ? value.slice(0, 200) : undefined)
