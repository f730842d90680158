import { collection, type Db, type Row } from '../../core/store'
import type { Reviewed } from '../record'

export interface Certificate extends Row, Reviewed {
  accountId: number
  certType: string
  photoKey: string
  certNo?: string
  /** Its last day. */
  validUntil?: string
  /** For the reviewer. */
  details?: Record<string, string>
  manualReviewRequired?: boolean
}

export const certificates = collection<Certificate>('caregiver_certs', ['accountId'])

export const isOver = ({ validUntil }: Certificate, day: string) => !!validUntil && validUntil < day

export const holdsOn = (cert: Certificate, day: string) =>
  cert.status === 'approved' && !isOver(cert, day)

/** The types of the approved certificates: without a day, also of those that have run out. */
export const heldCerts = (db: Db, accountId: number, day = '') =>
  db(certificates)
    .list({ accountId }, (cert) => holdsOn(cert, day))
    .map(({ certType }) => certType)
