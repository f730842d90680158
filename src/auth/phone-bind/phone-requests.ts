import { read, write } from '@/core/api/request'

/** Whether the account has a phone number, and which. */
export interface PhoneStatus {
  bound: boolean
  phoneMasked: string | null
}

type Answer = Partial<PhoneStatus>

export const phoneStatus = {
  queryKey: ['phone-status'],
  queryFn: async (): Promise<PhoneStatus> => {
    const answer = await read<Answer>('/api/v1/auth/phone-status')
    return { bound: Boolean(answer.bound), phoneMasked: answer.phoneMasked || null }
  },
}

export type PhoneRequest =
  | { phone: string; code: string }
  | { oldPhone: string; oldCode: string; newPhone: string; newCode: string }

/** Binds the first number or moves the account to a new one; gives the number, masked. */
export async function savePhone(body: PhoneRequest): Promise<string> {
  const path = 'phone' in body ? '/api/v1/auth/bind-phone' : '/api/v1/auth/change-phone'
  const answer = await write<Answer>(path, { body })
  return answer.phoneMasked ?? ''
}
