import { api } from '@/core/api/api'
import type { AppRole } from '@/core/logins/saved-logins'
import type { LoginAgreement } from '../login-flow'

interface Who {
  phone: string
  role: AppRole
}

const post = (path: string, body: object) => api(path, { method: 'POST', body })

export const logInByCode = ({ phone, role }: Who, code: string) =>
  post('/api/v1/auth/login', { phone, code, role })

export const logInByPassword = ({ phone, role }: Who, password: string) =>
  post(`/api/v1/auth/${role}-password-login`, { account: phone, password })

/** Takes back a deletion that has not become final. */
export const reactivateAccount = ({ phone, role }: Who, code: string) =>
  post('/api/v1/auth/reactivate', { phone, code, role, confirm: '确认恢复' })

export const signAgreement = ({ agreementId, versionId }: LoginAgreement) =>
  post('/api/v1/agreements/sign', { agreementId, versionId })
