import { write } from '@/core/api/request'

export interface FamilyIdentity {
  realName: string
  idCardNo: string
  phone: string
  /** The SMS code that proves a phone which the account does not have yet. */
  code?: string
  idCardFrontKey?: string
  idCardBackKey?: string
}

/** Verifies a real name. The body goes on with what else the card says. */
export const verifyIdentity = (body: FamilyIdentity) =>
  write('/api/v1/family/verify-identity', { body })
