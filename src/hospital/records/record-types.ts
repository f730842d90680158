import type { Named } from '../shown'

export interface MedicalConsentRecord {
  id: number
  signer_name?: string
  signed_at?: string
  /** What the signer is to the patient. */
  relation?: string
  agreement_version_id?: number | string
  ip?: string
  /** The number under which the signing is deposited. */
  evidence?: string
}

export type RecordType = 'checkin' | 'before' | 'during' | 'after' | 'nursing_record'

export interface MedicalEvidenceRecord {
  id: number
  record_type: RecordType | (string & {})
  /** The file's key. */
  file_url: string
  /** The file's address, while it can be read. */
  url?: string
  remark?: string
  operator?: string
  created_at?: string
}

export interface MedicalAssessment extends Named {
  id: number
  status: 'pending' | 'approved' | 'rejected' | (string & {})
  patient_id?: number
  assess_doctor?: string
  assess_time?: string
  created_at?: string
  conclusion?: 'suitable' | 'unsuitable' | (string & {})
  reject_reason?: string
}

export interface MedicalPrescription extends Named {
  id: number
  prescription_no: string
  status: 'pending' | 'active' | 'expired' | 'void' | (string & {})
  patient_id?: number
  prescriber?: string
  valid_from?: string
  valid_until?: string
}
