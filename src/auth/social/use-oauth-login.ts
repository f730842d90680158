import { useRef, useState } from 'react'
import { api, messageOf } from '@/core/api/api'
import type { AppRole } from '@/core/logins/saved-logins'
import { safeToast } from '@/core/toast/toast'
import { useSessionStart } from '../use-session-start'
import type { OAuthChannel } from './channels'
import { requestAlipayAuth, requestWechatAuth } from './native-auth'
import { NativeAuthCancelled } from './native-auth-cancelled'

/** How each service gives its code, and where that becomes a login. */
const CHANNELS = {
  wechat: { request: requestWechatAuth, path: '/api/v1/auth/oauth/wechat/mobile' },
  alipay: { request: requestAlipayAuth, path: '/api/v1/auth/alipay/mobile' },
}

/** The login through WeChat or Alipay, one at a time. */
export function useOAuthLogin(role: AppRole, allAgreed: boolean) {
  const { begin, goHome } = useSessionStart(role)
  const [running, setRunning] = useState<OAuthChannel | null>(null)
  /** The channel whose page was closed without an answer. */
  const [unanswered, setUnanswered] = useState<OAuthChannel | null>(null)
  const isRunning = useRef(false)

  async function handleOAuth(channel: OAuthChannel) {
    if (isRunning.current) return
    if (!allAgreed) return safeToast('info', '请先阅读并同意用户服务协议')
    isRunning.current = true
    setRunning(channel)
    try {
      const { request, path } = CHANNELS[channel]
      // Nothing may wait before this: a browser opens its window only within the tap.
      const proof = await request(role)
      await begin(await api(path, { method: 'POST', body: { role, ...proof } }), '授权登录失败')
      goHome()
      safeToast('success', '登录成功')
    } catch (error) {
      if (!(error instanceof NativeAuthCancelled)) {
        safeToast('error', messageOf(error, '授权登录失败'))
      } else if (!error.isSaid) setUnanswered(channel)
    }
    isRunning.current = false
    setRunning(null)
  }

  return { handleOAuth, running, unanswered, forgetUnanswered: () => setUnanswered(null) }
}
