import { queryOptions } from '@tanstack/react-query'
import type { LoginAnswer } from '@/auth/login-answer'
import { read, write } from '@/core/api/request'

/** The code, with name and ID number, which are empty where the backend has not asked for them. */
export type CodeAndIdentity = { code: string; name: string; idCardNo: string }

export type Completion = { needCard?: boolean; needOnboard?: boolean }

export type QrLoginStatus = Completion &
  Partial<LoginAnswer> & { status: string; phoneMask?: string }

function logIn(path: string, texts: Record<string, string>) {
  const body = Object.fromEntries(Object.entries(texts).map(([name, text]) => [name, text.trim()]))
  return write<LoginAnswer>(path, { body, needs: 'token' })
}

export const logInBySms = (texts: CodeAndIdentity & { phone: string }) =>
  logIn('/api/v1/auth/admin-sms-login', texts)

export const logInByPassword = (texts: { username: string; password: string }) =>
  logIn('/api/v1/auth/admin-login', texts)

export const logInByQrCode = (texts: CodeAndIdentity & { qrToken: string }) =>
  logIn('/api/v1/auth/qr/code', texts)

export const createQrCode = () =>
  write<{ qrToken: string; expiresIn: number }>('/api/v1/auth/qr/create', { needs: 'qrToken' })

/** Whether the phone has answered: nothing more will happen to this code. */
export const isAnswered = (answer?: QrLoginStatus) =>
  answer?.status === 'code_required' ||
  answer?.status === 'send_failed' ||
  (answer?.status === 'confirmed' && !!answer.token && !!answer.profile)

export const QR_POLL = 2000

export const qrStatus = (qrToken: string) =>
  queryOptions({
    queryKey: ['qr-login', qrToken],
    queryFn: () =>
      read<QrLoginStatus>('/api/v1/auth/qr/status', { query: { qrToken }, skipRegionParam: true }),
    enabled: ({ state }) => qrToken !== '' && !isAnswered(state.data),
    refetchInterval: QR_POLL,
    refetchIntervalInBackground: true,
    gcTime: 0,
  })
