export interface ExpiringCert {
  id: number
  caregiver_name?: string
  cert_type?: string
  cert_no?: string
  valid_until?: string
  expired: boolean
  city_name?: string
  area_name?: string
}

export interface CaregiverExamRecord {
  id: number
  exam_title?: string
  /** "completed", "pending", or another text while the exam runs. */
  status: string
  passed?: boolean
  pass_score?: number
  score?: number | null
}

/** A qualification that a medical institution has sent in. */
export interface MedicalCertRecord {
  id: number
  org_name?: string
  city_name?: string
  cert_type?: string
  cert_no?: string
  /** A certificate without an end holds for good. */
  valid_until?: string | null
  photo_url?: string
  status: 'pending' | 'approved' | 'rejected'
  expired?: boolean
  reject_reason?: string
}

export type Verdict = { approve: true } | { approve: false; reason?: string }
