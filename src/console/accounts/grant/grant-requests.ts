import { path, write } from '@/core/api/request'
import type { grantBody } from './grant-form'

type Decision = { approve: true } | { approve: false; reason: string }

export const reviewRegister = ({ id, ...decision }: { id: number } & Decision) =>
  write(path`/api/v1/admin/accounts/${id}/register-review`, { body: decision })

export const sendTriCode = (phone: string) =>
  write('/api/v1/admin/accounts/grant-sms', { body: { phone } })

/** What a direct grant has made. */
export type Granted = {
  message?: string
  orgName?: string
  city?: string
  orgId?: number
  orgLevel?: string
  regionName?: string
  regionId?: number
  username?: string
  accountId: number
  auditId?: number
}

export const submitTriGrant = (body: ReturnType<typeof grantBody>) =>
  write<Granted>('/api/v1/admin/accounts/direct-grant', { body, noRetry: true, needs: 'accountId' })
