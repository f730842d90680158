import { collection, type Db, type Row } from '../core/store'

export interface Agreement extends Row {
  name: string
  key: string
  scope: 'all' | 'family' | 'caregiver'
  /** An agreement is accepted at login; a contract is signed for an order. */
  category: 'agreement' | 'contract'
  /** The published version. Without one the agreement is not in effect. */
  currentVersionId?: number
  lock?: { accountId: number; name: string; until: number }
}

export interface AgreementVersion extends Row {
  agreementId: number
  versionNo: string
  changeType: 'initial' | 'minor' | 'major' | 'rollback'
  /** Nothing but a draft can be changed. */
  status: 'draft' | 'published' | 'archived'
  summary: string
  /** Plain text, one paragraph per line. */
  content: string
  editorName: string
  createdAt: number
  publishedAt?: number
}

export interface Signature extends Row {
  accountId: number
  /**
   * The signer's name and number at that time, '' for one without a name. They prove the contract, also
   * after a new name, a new number or the account's deletion.
   */
  name: string
  phone?: string
  agreementId: number
  versionId: number
  /** This account's first of the agreement: these count its signers. */
  isFirst: boolean
  signedAt: number
  ip?: string
  cityId?: number
  region?: string
  device?: string
}

export const agreementRecords = collection<Agreement>('agreements')
export const agreementVersions = collection<AgreementVersion>('agreement_versions', ['agreementId'])
export const signatures = collection<Signature>('agreement_signatures', [
  'accountId',
  'versionId',
  ['agreementId', 'isFirst'],
])

export const publishedOf = (db: Db, agreement: Agreement | undefined) =>
  db(agreementVersions).get(agreement?.currentVersionId ?? 0)
