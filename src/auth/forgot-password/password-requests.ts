import { write } from '@/core/api/request'
import type { AppRole } from '@/core/logins/saved-logins'

export type PasswordReset = { phone: string; code: string; newPassword: string }

export const resetPassword = (role: AppRole, { phone, code, newPassword }: PasswordReset) =>
  write('/api/v1/auth/reset-password', {
    body: { phone: phone.trim(), role, code, newPassword: newPassword.trim() },
  })
