import { queryOptions } from '@tanstack/react-query'
import { readList } from '@/core/api/request'

/** An agreement that everybody may read, in one of four places. */
export interface PolicyAgreement {
  slot?: 'softwareLicense' | 'privacy' | 'userAgreement' | 'personalInfo'
  id?: number
  name?: string
  key?: string
  versionNo?: string
  summary?: string
  content?: string
}

export const policyAgreements = queryOptions({
  queryKey: ['policy-agreements'],
  queryFn: () => readList<PolicyAgreement>('/api/v1/agreements/policy', { at: 'list' }),
})
