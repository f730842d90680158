import { write } from '@/core/api/request'
import type { LoginAnswer } from '../login-answer'

export const reportScan = (qrToken: string) => write('/api/v1/auth/qr/scan', { body: { qrToken } })

export const confirmScan = (qrToken: string) =>
  write('/api/v1/auth/qr/confirm', { body: { qrToken } })

/** Name and ID number are empty unless the account needs them. */
export type ConsoleSmsLogin = Record<'phone' | 'code' | 'name' | 'idCardNo', string>

export const logInToConsole = (body: ConsoleSmsLogin) =>
  write<LoginAnswer>('/api/v1/auth/admin-sms-login', { body, needs: 'token' })
