import { localDate } from '../core/clock'
import { collection, type Db, type Row } from '../core/store'

/** A qualification of a medical institution. */
export interface InstitutionCert extends Row {
  orgId: number
  /** The city of the institution: its staff review the certificate. */
  city_id?: number
  certType: string
  certNo?: string
  /** The last day of the certificate; one without it holds for good. */
  validUntil?: string
  photoKey: string
  coveredDepts?: string[]
  status: 'pending' | 'approved' | 'rejected'
  rejectReason?: string
}

export const institutionCerts = collection<InstitutionCert>('institution_certs', [
  'orgId',
  'status',
  'photoKey',
])

export const REQUIRED_CERTS = ['医疗机构执业许可证', '诊疗科目许可证', '医师执业注册证']

export const hasRunOut = ({ validUntil }: Pick<InstitutionCert, 'validUntil'>, now: number) =>
  !!validUntil && validUntil < localDate(now)

export const certsInForce = (db: Db, orgId: number, now: number) =>
  db(institutionCerts).list(
    { orgId },
    (cert) => cert.status === 'approved' && !hasRunOut(cert, now),
  )

const FOR_GOOD = '9999-12-31'

/** The last day on which a hospital holds all certificates that it needs: '' while it lacks one. */
export function qualifiedUntil(db: Db, orgId: number) {
  const held = db(institutionCerts).list({ orgId }, ({ status }) => status === 'approved')
  const lastDayOf = (type: string) =>
    held
      .filter(({ certType }) => certType === type)
      .map(({ validUntil = FOR_GOOD }) => validUntil)
      .sort()
      .at(-1) ?? ''
  return REQUIRED_CERTS.map(lastDayOf).sort()[0]!
}

export const isQualified = (db: Db, orgId: number, at: number) =>
  qualifiedUntil(db, orgId) >= localDate(at)

/** The certificates that a hospital needs, that end by a day, and whose next one is not handed in. */
export function certsToRenew(db: Db, orgId: number, lastDay: string) {
  const all = db(institutionCerts).list({ orgId })
  const goesOn = ({ validUntil = FOR_GOOD }: InstitutionCert) => validUntil > lastDay
  return all.filter(
    (cert) =>
      cert.status === 'approved' &&
      REQUIRED_CERTS.includes(cert.certType) &&
      !goesOn(cert) &&
      // A correction that ends as soon is no next one.
      !all.some((one) => one.certType === cert.certType && one.status === 'pending' && goesOn(one)),
  )
}
