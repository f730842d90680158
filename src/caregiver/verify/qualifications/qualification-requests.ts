import { queryOptions } from '@tanstack/react-query'
import { read, readList, write } from '@/core/api/request'
import { FINAL_OCR_CODES } from '@/identity/id-card/id-card-ocr'
import type {
  CertifiedEnterprise,
  CertOcrResult,
  OnboardingRequest,
  QualificationSummary,
  RegionCoverage,
  ServiceArea,
} from './qualification-types'

export const qualificationSummary = () =>
  queryOptions({
    queryKey: ['caregiver-qualifications'],
    queryFn: () => read<QualificationSummary>('/api/v1/caregiver/qualifications'),
  })

export const certTypes = () =>
  queryOptions({
    queryKey: ['caregiver-cert-types'],
    queryFn: () => readList<string>('/api/v1/caregiver/cert-types'),
  })

export const serviceAreas = () =>
  queryOptions({
    queryKey: ['caregiver-service-areas'],
    queryFn: () => readList<ServiceArea>('/api/v1/catalog/areas'),
  })

export const certifiedEnterprises = () =>
  queryOptions({
    queryKey: ['caregiver-enterprises'],
    queryFn: () => readList<CertifiedEnterprise>('/api/v1/caregiver/enterprises'),
  })

export const fetchCoverage = (regionCode: string) =>
  read<RegionCoverage>('/api/v1/regions/coverage', { query: { regionCode } })

export const regionCoverage = (regionCode: string) =>
  queryOptions({
    queryKey: ['region-coverage', regionCode],
    queryFn: () => fetchCoverage(regionCode),
    enabled: regionCode !== '',
  })

export const verifyIdentity = (body: Record<'name' | 'idCardNo' | 'phone' | 'code', string>) =>
  write('/api/v1/caregiver/verify-identity', { body })

type IdCardSubmission = {
  name: string
  idCardNo: string
  idCardFrontKey?: string
  idCardBackKey?: string
}

export const submitIdCard = (body: IdCardSubmission) => write('/api/v1/caregiver/id-card', { body })

export async function revealIdCardNo() {
  const answer = await write<{ id_card_no_full?: string }>('/api/v1/caregiver/reveal-id-card', {
    noRetry: true,
  })
  return answer.id_card_no_full ?? ''
}

export const submitOnboarding = (body: OnboardingRequest) =>
  write<{ needLiveness?: boolean }>('/api/v1/caregiver/onboarding', { method: 'PUT', body })

export const saveWorkerTypes = (workerTypes: string[]) =>
  write('/api/v1/caregiver/worker-types', { method: 'PUT', body: { workerTypes } })

export const recogniseCert = (imageKey: string, certType: string) =>
  write<CertOcrResult>('/api/v1/caregiver/cert/ocr', {
    body: { imageKey, certType },
    noRetryOnCodes: FINAL_OCR_CODES,
  })

type CertSubmission = Record<'certType' | 'certNo' | 'issuer' | 'validUntil' | 'photoKey', string> &
  Record<'certName' | 'name' | 'validFrom', string | null> & {
    manualReviewRequired: boolean
    ocrFields?: CertOcrResult
  }

export const submitCert = (body: CertSubmission) => write('/api/v1/caregiver/certs', { body })
