import { api } from '@/core/api/api'

/** Whether the account has a phone number, and which. */
export interface PhoneStatus {
  bound: boolean
  phoneMasked: string | null
}

type Answer = Partial<PhoneStatus> | null

export const phoneStatus = {
  queryKey: ['phone-status'],
  queryFn: async (): Promise<PhoneStatus> => {
    const answer = await api<Answer>('/api/v1/auth/phone-status')
    return { bound: Boolean(answer?.bound), phoneMasked: answer?.phoneMasked || null }
  },
}

export type PhoneRequest =
  | { phone: string; code: string }
  | { oldPhone: string; oldCode: string; newPhone: string; newCode: string }

/** Binds the first number or moves the account to a new one; gives the number, masked. */
export async function savePhone(body: PhoneRequest): Promise<string> {
  const path = 'phone' in body ? '/api/v1/auth/bind-phone' : '/api/v1/auth/change-phone'
  const answer = await api<Answer>(path, { method: 'POST', body })
  return answer?.phoneMasked ?? ''
}
