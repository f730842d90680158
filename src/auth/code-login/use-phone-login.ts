import { useState } from 'react'
import { ApiError, messageOf } from '@/core/api/api'
import type { AppRole } from '@/core/logins/saved-logins'
import { localStore } from '@/core/storage/local-store'
import { safeToast } from '@/core/toast/toast'
import { useSending } from '@/core/use-sending'
import { LOGIN_CONFIG } from '../login-config'
import type { LoginAgreement } from '../login-flow'
import { useSessionStart } from '../use-session-start'
import type { LoginMode } from './login-modes'
import { logInByCode, logInByPassword, reactivateAccount, signAgreement } from './login-requests'

/** The logins that a phone number stands for: by code, by password, and back from a deletion. */
export function usePhoneLogin(role: AppRole, typedPhone: string, agreements: LoginAgreement[]) {
  const { begin, goHome } = useSessionStart(role)
  const { isSending: submitting, send } = useSending()
  /** Until when a deleted account can be taken back; null while nothing asks for that. */
  const [deadline, setDeadline] = useState<string | null>(null)
  const who = { role, phone: typedPhone.trim() }

  /** One at a time and until the screen is left: a second press would send a used code. */
  const submit = (work: () => Promise<void>, refuse: (error: unknown) => void) =>
    send(() => work().then(signAndNavigate).catch(refuse))

  async function signAndNavigate() {
    for (const agreement of agreements) await signAgreement(agreement).catch(() => {})
    const versions = Object.fromEntries(agreements.map((one) => [one.agreementId, one.versionNo]))
    const { agreementVersionsKey, lastPhoneKey } = LOGIN_CONFIG[role]
    await localStore.set(agreementVersionsKey, JSON.stringify(versions)).catch(() => {})
    await localStore.set(lastPhoneKey, who.phone).catch(() => {})
    goHome()
  }

  function handleLoginFailed(error: unknown) {
    const refusal = error instanceof ApiError && error.status === 403 ? error.data : null
    if (refusal?.code !== 'ACCOUNT_DELETED') {
      safeToast('error', messageOf(error, '登录失败'))
    } else if (refusal.phase === 'cooldown') {
      setDeadline(typeof refusal.cooldownDeadline === 'string' ? refusal.cooldownDeadline : '')
    } else {
      safeToast('info', messageOf(error, '该账号已注销，如需重新使用请重新注册'))
    }
  }

  return {
    submitting,
    deadline,
    logIn: (mode: LoginMode, secret: string) =>
      submit(async () => {
        const request = mode === 'code' ? logInByCode : logInByPassword
        await begin(await request(who, secret), '登录失败')
      }, handleLoginFailed),
    reactivate: (code: string) =>
      submit(
        async () => {
          await begin(await reactivateAccount(who, code), '恢复失败')
          setDeadline(null)
        },
        (error) => safeToast('error', messageOf(error, '恢复失败')),
      ),
    dropReactivation: () => setDeadline(null),
  }
}
