import { useState } from 'react'
import { NoAnswer } from '@/core/api/api'
import type { AppRole } from '@/core/logins/saved-logins'
import { useAction } from '@/core/query/use-action'
import { safeToast } from '@/core/toast/toast'
import { useSessionStart } from '../use-session-start'
import type { OAuthChannel } from './channels'
import { requestAlipayAuth, requestWechatAuth } from './native-auth'
import { NativeAuthCancelled } from './native-auth-cancelled'
import { logInByOAuth } from './social-requests'

/** How each service gives its code. */
const AUTHORISE = { wechat: requestWechatAuth, alipay: requestAlipayAuth }

/** The login through WeChat or Alipay, one at a time. */
export function useOAuthLogin(role: AppRole, allAgreed: boolean) {
  const { begin, leaveLogin } = useSessionStart(role)
  /** The channel whose page was closed without an answer. */
  const [unanswered, setUnanswered] = useState<OAuthChannel | null>(null)

  const login = useAction(
    async (channel: OAuthChannel) => {
      // Nothing may wait before this: a browser opens its window only within the tap.
      const proof = await AUTHORISE[channel](role)
      await begin(await logInByOAuth(channel, role, proof))
    },
    {
      reload: false,
      done: '登录成功',
      failed(error, channel) {
        if (error instanceof NoAnswer) return error.message
        if (!(error instanceof NativeAuthCancelled)) return { otherwise: '授权登录失败' }
        if (!error.isSaid) setUnanswered(channel)
      },
      onDone: leaveLogin,
    },
  )

  function handleOAuth(channel: OAuthChannel) {
    if (allAgreed) void login.run(channel)
    else safeToast('info', '请先阅读并同意用户服务协议')
  }

  return {
    handleOAuth,
    running: login.input ?? null,
    unanswered,
    forgetUnanswered: () => setUnanswered(null),
  }
}
