import { failSms, sendVerdictSms } from '../../auth/sms-sending'
import { accounts } from '../../core/auth'
import { DAY, HOUR, localDate, localTime } from '../../core/clock'
import type { Scene } from '../../core/levers'
import { takeOn } from '../care-workers'
import { type Certificate, certificates } from '../qualify/certificates'
import { fileSamplePapers, SPECIMEN } from '../qualify/sample-papers'
import { type CaregiverRecord, changeRecord, recordOf } from '../record'

const CHENGDU = { lat: 30.6456, lng: 104.0907 }
const CHONGQING = { lat: 29.5571, lng: 106.5773 }

const phoneOf = (at: number) => `1380000017${at + 1}`

interface Applicant {
  name: string
  status: string
  home?: typeof CHENGDU
  record?: Omit<CaregiverRecord, 'id'>
  /** How her health certificate differs from an approved one. */
  health?: Partial<Certificate>
}

/** Somebody in each state of the onboarding, and two whose health certificate runs out. */
export function addApplicants({ db, now }: Scene, _: undefined) {
  if (db(accounts).find({ role: 'caregiver', phone: phoneOf(0) })) return
  const inDays = (days: number) => localDate(now + days * DAY)
  const applicants: Applicant[] = [
    { name: '郑桂芳', status: 'approved', health: { validUntil: inDays(-3) } },
    { name: '吴春燕', status: 'approved', health: { validUntil: inDays(12) } },
    { name: '冯国华', status: 'rejected', record: { rejectReason: '身份证照片模糊无法核验' } },
    { name: '蒋晓红', status: 'pending_review' },
    { name: '邓素芬', status: 'pending_open', record: { regionCode: '510703', areaId: undefined } },
    { name: '谭小兰', status: 'pending', home: CHONGQING },
    {
      name: '何美华',
      status: 'pending',
      health: { status: 'pending', manualReviewRequired: true },
    },
  ]
  for (const [at, { name, status, home = CHENGDU, record, health }] of applicants.entries()) {
    const appliedAt = now - (applicants.length - at) * 7 * HOUR
    const { id } = db(accounts).insert({
      role: 'caregiver',
      phone: phoneOf(at),
      profile: { nickname: name, realName: name, status, idVerified: true },
    })
    for (const cert of fileSamplePapers(db, id, home, ['养老护理员证', '健康证'])) {
      const own = cert.certType === '健康证' ? health : undefined
      const issuer = cert.certType === '健康证' ? '市疾病预防控制中心' : '职业技能鉴定指导中心'
      db(certificates).update(cert.id, {
        details: { name, issuer, validFrom: inDays(-360) },
        createdAt: localTime(appliedAt),
        ...own,
      })
    }
    const cardStatus = status === 'approved' || status === 'rejected' ? status : 'pending'
    const { rejectReason } = record ?? {}
    const idCard = { ...recordOf(db, id).idCard!, status: cardStatus, rejectReason } as const
    changeRecord(db, id, { appliedAt, idCard, facePhotoKey: SPECIMEN, ...record })
    if (status === 'approved') takeOn(db, id)
    if (cardStatus === 'pending') continue
    // The rejection did not reach his phone, so that the SMS log shows a failure too.
    const decided = { db, now: appliedAt + HOUR }
    const phone = phoneOf(at)
    failSms(decided, { phone, fails: status === 'rejected' })
    sendVerdictSms(decided, phone, rejectReason)
    failSms(decided, { phone, fails: false })
  }
}
