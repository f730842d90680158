import type { FormErrors } from '@/core/form/use-form'
import { isMobile } from '@/core/format/phone-number'
import type { AppRole } from '@/core/logins/saved-logins'

type LoginMode = 'code' | 'password'

export type LoginValues = { mode: LoginMode; phone: string; code: string; password: string }

export const MODES = {
  code: {
    title: '手机验证码登录',
    submit: '提交验证码登录',
    other: 'password',
    toOther: '账号密码登录',
    toOtherLabel: '切换到账号密码登录',
  },
  password: {
    title: '账号密码登录',
    submit: '提交密码登录',
    other: 'code',
    toOther: '验证码登录',
    toOtherLabel: '切换到验证码登录',
  },
} as const satisfies Record<LoginMode, object>

/** What keeps a login waiting, apart from the agreements. */
export function loginErrors({ mode, phone, code, password }: LoginValues): FormErrors<LoginValues> {
  if (mode === 'code' && (!phone.trim() || !code)) return { phone: '请输入手机号和验证码' }
  if (mode === 'code') return codeErrors({ phone, code })
  return { phone: phoneError(phone), password: password.trim() ? undefined : '请输入密码' }
}

export const codeErrors = ({ phone, code }: Pick<LoginValues, 'phone' | 'code'>) => ({
  phone: phoneError(phone),
  code: code.length === 6 ? undefined : '请输入6位验证码',
})

const phoneError = (phone: string) =>
  isMobile(phone.trim()) ? undefined : '请输入正确的11位手机号'

export function subtitle(mode: LoginMode, role: AppRole) {
  if (mode === 'code') return '未注册手机验证后即可完成注册'
  return role === 'caregiver' ? '使用护理员手机号与后台配置的密码登录' : '使用手机号与账号密码登录'
}
