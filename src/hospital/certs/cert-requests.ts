import { queryOptions } from '@tanstack/react-query'
import { readList, write } from '@/core/api/request'
import type { InstitutionCertForm, MedicalCertRecord } from './cert-form'
import { DEPARTMENTS_TYPE } from './cert-form'

const CERTS = '/api/v1/hospital/medical-certs'

export const institutionCerts = queryOptions({
  queryKey: ['hospital', 'certs'],
  queryFn: () => readList<MedicalCertRecord>(CERTS),
})

/** Sends a certificate in. The backend knows which record of its type it replaces. */
export function submitCert({ cert_type, ...form }: InstitutionCertForm) {
  const typed = cert_type === DEPARTMENTS_TYPE ? form.covered_depts : ''
  const departments = typed.split(/[、,，\s]+/).filter(Boolean)
  return write(CERTS, {
    body: {
      cert_type,
      cert_name: cert_type,
      cert_no: form.cert_no.trim(),
      valid_until: form.valid_until.trim() || null,
      photo_url: form.photo_key,
      covered_depts: departments.length > 0 ? departments : undefined,
    },
  })
}
