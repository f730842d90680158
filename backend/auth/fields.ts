import type { AppRole } from '@/core/logins/saved-logins'
import { Refusal } from '../core/answer'
import { type Fields, textField } from '../core/body'

export function phoneField(body: Fields, name = 'phone'): string {
  const phone = textField(body, name).trim()
  if (/^1\d{10}$/.test(phone)) return phone
  throw new Refusal(400, 'BAD_PHONE', '请输入正确的11位手机号')
}

/** The role of a phone app: console accounts have ways of their own. */
export function appRole(role: unknown): AppRole {
  if (role === 'family' || role === 'caregiver') return role
  throw new Refusal(400, 'BAD_ROLE', '登录角色不正确')
}
