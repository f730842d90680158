import { entryIn } from '@/core/format/safe'
import { phoneField } from '../../auth/fields'
import { givePhone } from '../../auth/phone'
import { spendSmsCode } from '../../auth/sms-codes'
import { Answer, Refusal } from '../../core/answer'
import { type Account, endSessions } from '../../core/auth'
import { type Fields, trimmedText } from '../../core/body'
import type { Area } from '../../core/platform'
import type { Db } from '../../core/store'
import { uploadedFile } from '../../files/uploaded-key'
import { refuseImpossibleBirth } from '../../identity/id-number'
import { banOf, banText } from '../bars'
import { takeUpBars } from '../forget'
import { changeProfile, changeRecord, identityIn, recordOf } from '../record'
import { textsOf } from './qualifications'

const DETAILS = ['birthDate', 'gender', 'nationality', 'address', 'authority']
const VALIDITY = ['validPeriod', 'validFrom', 'validUntil']

/** Who a caregiver is: her real name and her ID card. */
export const realName: Area = {
  name: 'caregiver-real-name',
  routes(api) {
    api.post('/api/v1/caregiver/verify-identity', 'caregiver', ({ db, caller, body, now }) => {
      const phone = phoneField(body)
      const code = trimmedText(body.code)
      const refusal = spendSmsCode(db, { phone, scene: 'verify', code, now })
      if (refusal) return refusal.answer
      if (!caller.phone) givePhone(db, caller, phone)
      keepIdentity(db, caller, body)
      changeProfile(db, caller.id, { idVerified: true })
      reviewNewCard(db, caller, now)
      takeUpBars(db, caller.id)
      const ban = banOf(db, caller.id, now)
      if (!ban) return { ok: true }
      endSessions(db, caller.id)
      return new Refusal(403, 'ACCOUNT_BANNED', banText(ban)).answer
    })

    api.post('/api/v1/caregiver/id-card', 'caregiver', ({ db, caller, body, now }) => {
      keepIdentity(db, caller, body)
      keepIdCard(db, caller, body)
      reviewNewCard(db, caller, now)
      return { ok: true }
    })

    api.post('/api/v1/caregiver/reveal-id-card', 'caregiver', ({ db, caller }) => {
      const id_card_no_full = recordOf(db, caller.id).idCardNo
      return new Answer(200, { id_card_no_full }, { 'cache-control': 'no-store' })
    })
  },
}

/**
 * Puts a caregiver back into review whose card waits for a verdict: only that of her onboarding gives
 * one. Until then nobody lists who was decided already, and an approved one has to stop.
 */
function reviewNewCard(db: Db, { id, profile }: Account, now: number) {
  const { idCard, areaId } = recordOf(db, id)
  if (idCard?.status !== 'pending') return
  const status = { approved: 'pending_review', rejected: areaId ? 'pending' : 'pending_open' }
  const next = entryIn(status, profile.status)
  if (!next) return
  changeProfile(db, id, { status: next })
  changeRecord(db, id, { appliedAt: now })
}

export function keepIdentity(db: Db, caller: Account, body: Fields) {
  const { name, idCardNo } = identityIn(db, caller, body)
  const { idCardNo: before, idCard } = recordOf(db, caller.id)
  changeProfile(db, caller.id, { realName: name })
  changeRecord(db, caller.id, { idCardNo })
  // What was checked of another person's card says nothing of this one.
  if (idCard && (idCardNo !== before || name !== caller.profile.realName)) {
    const { frontKey, backKey } = idCard
    changeRecord(db, caller.id, {
      idCard: { frontKey, backKey, status: 'pending' },
      faceStatus: undefined,
    })
  }
}

/** Merges what was sent into the card on record. Only new photos need a new review. */
export function keepIdCard(db: Db, { id }: Account, body: Fields) {
  refuseImpossibleBirth(body.birthDate)
  const old = recordOf(db, id).idCard
  const photo = (sent: unknown, stored?: string) => {
    if (sent && sent !== stored) return uploadedFile(db, id, sent, 'image').key
    if (stored) return stored
    throw new Refusal(400, 'MISSING_IMAGE', '请先上传身份证正反面')
  }
  const frontKey = photo(body.idCardFrontKey, old?.frontKey)
  const backKey = photo(body.idCardBackKey, old?.backKey)
  const review =
    old?.frontKey === frontKey && old.backKey === backKey ? old : { status: 'pending' as const }
  // The three tell one thing: no old date stays beside a new period.
  const validity = textsOf(body.validPeriod ? body : (old?.details ?? {}), VALIDITY)
  const details = {
    ...textsOf(old?.details ?? {}, DETAILS),
    ...textsOf(body, DETAILS),
    ...validity,
  }
  const ocrFields = body.ocrFields
    ? textsOf(body.ocrFields as Fields, ['name', 'idNumber', ...DETAILS, 'validPeriod'])
    : old?.ocrFields
  changeRecord(db, id, { idCard: { ...review, frontKey, backKey, details, ocrFields } })
}
