import { api, BASE } from '@/core/api/api'
import type { AppRole } from '@/core/logins/saved-logins'
import type { OAuthChannel } from './channels'

const START = {
  wechat: '/api/v1/auth/oauth/wechat/start',
  alipay: '/api/v1/auth/alipay/start',
}

/** The address of the page on which a browser's user authorises the login. */
export async function authorisationPage(channel: OAuthChannel, role: AppRole): Promise<string> {
  const answer = await api<{ url?: string } | null>(START[channel], {
    method: 'POST',
    body: { role },
  })
  const address = new URL(answer?.url ?? '', BASE)
  if (!answer?.url || !/^https?:$/.test(address.protocol)) {
    throw new Error('授权页面打开失败，请重试')
  }
  return address.href
}
