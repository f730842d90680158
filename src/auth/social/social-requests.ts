import { queryOptions } from '@tanstack/react-query'
import { apiSWR, BASE, NoAnswer } from '@/core/api/api'
import { write } from '@/core/api/request'
import type { AppRole } from '@/core/logins/saved-logins'
import type { SiteConfig } from '@/domain/home/site-config'
import type { LoginAnswer } from '../login-answer'
import { INITIAL_SWITCHES, type OAuthChannel, readSwitches, type SocialSwitches } from './channels'

const START = {
  wechat: '/api/v1/auth/oauth/wechat/start',
  alipay: '/api/v1/auth/alipay/start',
}

const LOGIN = {
  wechat: '/api/v1/auth/oauth/wechat/mobile',
  alipay: '/api/v1/auth/alipay/mobile',
}

/** The address of the page on which a browser's user authorises the login. */
export async function authorisationPage(channel: OAuthChannel, role: AppRole): Promise<string> {
  const { url } = await write<{ url?: string }>(START[channel], { body: { role } })
  const address = new URL(url ?? '', BASE)
  if (!url || !/^https?:$/.test(address.protocol)) throw new Error('授权页面打开失败，请重试')
  return address.href
}

/** The address of Alipay's page, which stays the same for as long as it is shown. */
export const alipayPage = (role: AppRole) =>
  queryOptions({
    queryKey: ['alipay-page', role],
    queryFn: () => authorisationPage('alipay', role),
    staleTime: 'static',
    gcTime: 0,
  })

export async function fetchAlipayAuthInfoStr() {
  const { authInfo } = await write<{ authInfo?: string }>('/api/v1/auth/alipay/sdk-auth-info', {
    body: {},
    noRetry: true,
  })
  if (!authInfo) throw new Error('支付宝授权参数获取失败')
  return authInfo
}

/**
 * Logs in through WeChat or Alipay, and creates the account of somebody who comes for the first
 * time.
 */
export const logInByOAuth = (channel: OAuthChannel, role: AppRole, proof: object) =>
  write<LoginAnswer>(LOGIN[channel], { body: { role, ...proof }, needs: 'token', noRetry: true })

type HeldSwitches = { version?: string; switches: SocialSwitches }

/**
 * Which social logins the site offers. While its configuration is unchanged, asking again costs an
 * empty answer.
 */
export const socialSwitches = queryOptions({
  queryKey: ['social-switches'],
  async queryFn({ client, queryKey }): Promise<HeldSwitches> {
    const held = client.getQueryData<HeldSwitches>(queryKey) ?? { switches: INITIAL_SWITCHES }
    const site = await apiSWR<SiteConfig>('/api/v1/catalog/site-config', held.version)
    if (!site) return held
    if (typeof site !== 'object' || 'error' in site) throw new NoAnswer()
    const version = String(site.version ?? '')
    if (version === held.version) return held
    const { socialLogin } = site
    const isNamed = socialLogin && typeof socialLogin === 'object'
    return { version, switches: isNamed ? readSwitches(socialLogin) : held.switches }
  },
  gcTime: 0,
})
