import { api } from '@/core/api/api'
import { safeArray } from '@/core/format/safe'
import type { LoginAgreement } from '../login-flow'

interface SignedAgreement {
  id: number | string
  name: string
  versionNo?: string | number | null
  signedAt?: string | null
}

const list = async <Entry>(path: string) =>
  safeArray((await api<{ list?: Entry[] | null } | null>(path))?.list)

/** What is in force for the caregiver, and everything that the caregiver has signed. */
export const caregiverAgreements = {
  queryKey: ['caregiver-agreements'],
  queryFn: async () => {
    const [effective, signed] = await Promise.all([
      list<LoginAgreement>('/api/v1/agreements/effective'),
      list<SignedAgreement>('/api/v1/agreements/signed'),
    ])
    return { effective, signed }
  },
}
