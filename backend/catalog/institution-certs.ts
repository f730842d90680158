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

export const hasRunOut = ({ validUntil }: InstitutionCert, now: number) =>
  !!validUntil && validUntil < localDate(now)

export const certsInForce = (db: Db, orgId: number, now: number) =>
  db(institutionCerts).list(
    { orgId },
    (cert) => cert.status === 'approved' && !hasRunOut(cert, now),
  )

export function isQualified(db: Db, orgId: number, now: number) {
  const held = certsInForce(db, orgId, now).map(({ certType }) => certType)
  return REQUIRED_CERTS.every((type) => held.includes(type))
}
