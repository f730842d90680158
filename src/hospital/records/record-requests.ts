import { queryOptions } from '@tanstack/react-query'
import { path, readList, write } from '@/core/api/request'
import type {
  MedicalAssessment,
  MedicalConsentRecord,
  MedicalEvidenceRecord,
  MedicalPrescription,
  RecordType,
} from './record-types'

const ORDERS = '/api/v1/hospital/medical/orders'

const listAt = <Row>(address: string, limit?: number) =>
  queryOptions({
    queryKey: ['hospital', 'records', address],
    queryFn: () => readList<Row>(address, { at: 'list', query: { limit } }),
  })

export const assessments = listAt<MedicalAssessment>('/api/v1/hospital/medical/assessments', 100)

export const prescriptions = listAt<MedicalPrescription>(
  '/api/v1/hospital/medical/prescriptions',
  100,
)

export const consentsOf = (id: number) =>
  listAt<MedicalConsentRecord>(path`${ORDERS}/${id}/consents`)

const evidencePath = (id: number) => path`${ORDERS}/${id}/records`

export const evidenceOf = (id: number) => listAt<MedicalEvidenceRecord>(evidencePath(id))

export type NewEvidence = { workOrderId: number; type: RecordType; key: string; remark: string }

export const addEvidence = ({ workOrderId, type, key, remark }: NewEvidence) =>
  write(evidencePath(workOrderId), {
    body: { record_type: type, file_url: key, remark: remark.trim() || undefined },
    timeout: 10_000,
  })
