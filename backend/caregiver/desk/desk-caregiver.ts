import type { Account } from '../../core/auth'
import { caregiverNameOf, ownCaregiver } from './caregiver-rows'

export const CAREGIVER_PATH = '/api/v1/admin/caregivers/:id'

/** The caregiver of a request's path. */
export const deskCaregiver = (
  call: Parameters<typeof ownCaregiver>[0] & { params: Record<string, string> },
) => ownCaregiver(call, call.params.id)

/** For the operation log, where names repeat. */
export const caregiverInLog = (account: Account) =>
  `护理员 ${caregiverNameOf(account)}（ID ${account.id}）`
