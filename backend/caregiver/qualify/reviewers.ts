import { sendVerdictSms } from '../../auth/sms-sending'
import { accounts } from '../../core/auth'
import type { Scene } from '../../core/levers'
import type { Db } from '../../core/store'
import { tell } from '../../notices/notices'
import { takeOn } from '../care-workers'
import { caregiverWith, changeProfile, changeRecord, type Reviewed, recordOf } from '../record'
import { certificates, decideCertificate } from './certificates'

type Decision = {
  phone: string
  /** "入驻", "身份证" or the type of a certificate; without it, all that waits. */
  only?: string
  /** Rejects, with this reason. */
  reject?: string
}

/** A shortcut for tests past the staff who review what a caregiver has sent in. */
export function reviewCaregiver({ db, now }: Scene, { phone, only, reject }: Decision) {
  const { id, profile } = caregiverWith(db, phone)
  const { idCard, faceStatus } = recordOf(db, id)
  const verdict: Reviewed = { status: reject ? 'rejected' : 'approved', rejectReason: reject }
  const decided: string[] = []
  const decides = (name: string, status?: string) =>
    status === 'pending' && (only ?? name) === name && decided.push(name) > 0

  if (idCard && decides('身份证', idCard.status)) {
    changeRecord(db, id, { idCard: { ...idCard, ...verdict } })
  }
  for (const cert of db(certificates).list({ accountId: id })) {
    if (decides(cert.certType, cert.status)) decideCertificate(db, cert, { reject, now })
  }
  const isComplete = profile.idVerified && faceStatus === 'passed'
  if ((reject || isComplete) && decides('入驻', profile.status)) {
    decideOnboarding(db, id, reject)
  }

  if (decided.length === 0) throw new Error(`Nothing of ${phone} can be decided`)
  tellVerdict({ db, now }, id, decided, reject)
}

/**
 * It decides her ID card too, which has no review of its own. What else is unfinished keeps an
 * approved caregiver from orders until it has passed: see `missingOf`.
 */
export function decideOnboarding(db: Db, id: number, reject?: string) {
  const verdict: Reviewed = { status: reject ? 'rejected' : 'approved', rejectReason: reject }
  const { idCard } = recordOf(db, id)
  changeProfile(db, id, { status: verdict.status })
  changeRecord(db, id, {
    idCard: idCard && { ...idCard, ...verdict },
    rejectReason: reject,
    faceDue: true,
  })
  if (!reject) takeOn(db, id)
}

export function tellVerdict({ db, now }: Scene, id: number, decided: string[], reject?: string) {
  const title = reject ? '审核未通过' : '审核已通过'
  const content = `您的${decided.join('、')}${title}${reject ? `：${reject}` : '。'}`
  tell(db, id, { type: 'system', title, content }, now)
  sendVerdictSms({ db, now }, db(accounts).get(id)?.phone, reject)
}
