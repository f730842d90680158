import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { ApiError, api, messageOf } from '@/core/api/api'
import { safeToast } from '@/core/toast/toast'
import { useAuth } from '@/session/auth-context'
import type { LoginAnswer } from '../login-answer'

const tellBackend = (step: 'scan' | 'confirm', qrToken: string) =>
  api(`/api/v1/auth/qr/${step}`, { method: 'POST', body: { qrToken } })

/**
 * The phone's part in one login of a computer: it reports the scan as soon as it has a console
 * login, and approves when the user says so. Logging in by SMS code for it says so already.
 */
export function useQrLogin(qrToken: string) {
  const { token, role, isLoading, login } = useAuth()
  const [scan, setScan] = useState<'idle' | 'ok' | 'invalid'>(qrToken ? 'idle' : 'invalid')
  const [approval, setApproval] = useState<'open' | 'running' | 'done'>('open')
  /** A saved login that has expired: on this route nobody else ends it. */
  const [expired, setExpired] = useState<string | null>(null)
  const consoleToken = role === 'admin' && token !== expired ? token : null

  const reportedAs = useRef<string | null>(null)
  const isApproving = useRef(false)
  const hasLoggedIn = useRef(false)

  async function approve() {
    if (isApproving.current) return
    isApproving.current = true
    setApproval('running')
    try {
      await tellBackend('confirm', qrToken)
      setApproval('done')
    } catch (error) {
      safeToast('error', messageOf(error, '确认失败，请重试'))
      setApproval('open')
      isApproving.current = false
    }
  }

  const report = useEffectEvent(async (login: string) => {
    // Once for each login, however often the effect runs.
    if (reportedAs.current === login) return
    reportedAs.current = login
    try {
      await tellBackend('scan', qrToken)
    } catch (error) {
      const isExpired = error instanceof ApiError && error.status === 401 && !hasLoggedIn.current
      if (isExpired) setExpired(login)
      else setScan('invalid')
      return
    }
    setScan('ok')
    if (hasLoggedIn.current) await approve()
  })
  useEffect(() => {
    if (qrToken && consoleToken && !isLoading) report(consoleToken)
  }, [qrToken, consoleToken, isLoading])

  /** Makes the answer of a login by SMS code the phone's console login. */
  function logIn(answer: LoginAnswer) {
    hasLoggedIn.current = true
    return login(answer.token, 'admin', answer.profile)
  }

  return { scan, approval, isLoading, isLoggedIn: consoleToken !== null, approve, logIn }
}
