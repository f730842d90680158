import { readList } from '@/core/api/request'
import type { LoginAgreement } from '../login-flow'

interface SignedAgreement {
  id: number | string
  name: string
  versionNo?: string | number | null
  signedAt?: string | null
}

/** What is in force for the caregiver, and everything that the caregiver has signed. */
export const caregiverAgreements = {
  queryKey: ['caregiver-agreements'],
  queryFn: async () => {
    const [effective, signed] = await Promise.all([
      readList<LoginAgreement>('/api/v1/agreements/effective', { at: 'list' }),
      readList<SignedAgreement>('/api/v1/agreements/signed', { at: 'list' }),
    ])
    return { effective, signed }
  },
}
