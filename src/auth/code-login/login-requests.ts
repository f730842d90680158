import { write } from '@/core/api/request'
import type { AppRole } from '@/core/logins/saved-logins'
import type { LoginAnswer } from '../login-answer'
import type { LoginAgreement } from '../login-flow'

interface Who {
  phone: string
  role: AppRole
}

const PASSWORD_LOGIN = {
  family: '/api/v1/auth/family-password-login',
  caregiver: '/api/v1/auth/caregiver-password-login',
}

/** Logs in by an SMS code, and creates the account of a new number. */
export const logInByCode = ({ phone, role }: Who, code: string) =>
  write<LoginAnswer>('/api/v1/auth/login', {
    body: { phone, code, role },
    needs: 'token',
    noRetry: true,
  })

export const logInByPassword = ({ phone, role }: Who, password: string) =>
  write<LoginAnswer>(PASSWORD_LOGIN[role], { body: { account: phone, password }, needs: 'token' })

/** Takes back a deletion that has not become final. */
export const reactivateAccount = ({ phone, role }: Who, code: string) =>
  write<LoginAnswer>('/api/v1/auth/reactivate', {
    body: { phone, code, role, confirm: '确认恢复' },
    needs: 'token',
  })

export const signAgreement = ({ agreementId, versionId }: LoginAgreement) =>
  write('/api/v1/agreements/sign', { body: { agreementId, versionId } })
