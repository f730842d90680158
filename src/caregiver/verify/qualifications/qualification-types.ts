/** One thing that a caregiver has to show, or may. */
export interface QualificationItem {
  /** "身份证", "人脸核身" or the type of a certificate. */
  key: string
  label: string
  group: '基础资质' | '职业认证'
  required: boolean
  /** "approved", "pending", "rejected", "missing" or "expired". */
  status: string
  rejectReason?: string | null
  hint?: string
  certId?: number | null
  /** The professions that share the certificate. */
  workerTypes?: string[]
}

/** A certificate that the saved professions ask for: once, however many of them do. */
export interface CertPlanItem {
  certType: string
  required: boolean
  /** "uploaded", "pending", "rejected" or "missing". */
  uploadStatus: string
  uploaded: boolean
  rejectReason?: string | null
  certId?: number | null
  sharedBy?: string[]
  sortOrder?: number
}

export type CertRule = { certType: string; required: boolean }

export interface QualificationSummary {
  items?: QualificationItem[]
  workerTypes?: string[]
  workerTypeOptions?: string[]
  workerCertRules?: Record<string, string[]>
  workerCertRulesDetail?: Record<string, CertRule[]>
  /** The backend's verdict: nothing in the app decides it. */
  readyToWork?: boolean
  missingRequired?: string[]
  certPlan?: {
    items?: CertPlanItem[]
    summary?: { requiredTotal?: number; requiredUploaded?: number }
  }
}

export interface ServiceArea {
  id: number
  name: string
  city_name?: string
  district_name?: string
}

export interface CertifiedEnterprise {
  id: number
  name: string
  license_no: string
  legal_person: string
}

export interface RegionCoverage {
  open?: boolean
  /** "franchise"; anything else is run by the platform itself. */
  orgType?: string
}

export interface OnboardingRequest {
  name: string
  idCardNo: string
  idCardFrontKey?: string
  idCardBackKey?: string
  facePhotoKey?: string
  regionCode: string
  areaId: number | null
  enterpriseId: number | null
}

/** What the backend has read from the photo of a certificate. */
export type CertOcrResult = {
  [Field in 'certName' | 'name' | 'certNo' | 'issuer' | 'validFrom' | 'validUntil']?: string
}
