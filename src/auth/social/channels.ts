import { safeObject } from '@/core/format/safe'
import type { IconName } from '@/core/ui/icon/glyphs'
import { palette } from '@/core/ui/theme'

/** The services through which an account can be authorised. */
export type OAuthChannel = 'wechat' | 'alipay'

type ChannelKey = OAuthChannel | 'apple' | 'qq'

export interface SocialChannel {
  key: ChannelKey
  name: string
  icon: IconName
  color: string
  oauth?: OAuthChannel
}

const SOCIAL_CHANNELS: SocialChannel[] = [
  { key: 'wechat', name: '微信', icon: 'weixin', color: palette.wechat, oauth: 'wechat' },
  { key: 'alipay', name: '支付宝', icon: 'alipay', color: palette.alipay, oauth: 'alipay' },
  { key: 'apple', name: 'Apple', icon: 'apple', color: palette.black },
  { key: 'qq', name: 'QQ', icon: 'qq', color: palette.qq },
]

const NATIVE_SDK_AVAILABLE = new Map([
  ['wechat', true],
  ['alipay', true],
  ['apple', false],
])

export const isNativeChannelAvailable = (channel: string) =>
  NATIVE_SDK_AVAILABLE.get(channel) ?? false

export type SocialSwitches = Record<ChannelKey, boolean>

export const INITIAL_SWITCHES: SocialSwitches = {
  wechat: false,
  alipay: true,
  apple: false,
  qq: false,
}

/** The switches of a site configuration; Alipay is on unless it says otherwise. */
export function readSwitches(socialLogin: object): SocialSwitches {
  const { wechat, alipay, apple, qq } = safeObject<Record<ChannelKey, unknown>>(
    socialLogin as Record<ChannelKey, unknown>,
  )
  return {
    wechat: wechat === true,
    alipay: alipay !== false,
    apple: apple === true,
    qq: qq === true,
  }
}

export const visibleChannels = (switches: SocialSwitches, isOffered: boolean) =>
  isOffered
    ? SOCIAL_CHANNELS.filter(
        ({ key }) => key !== 'qq' && switches[key] && isNativeChannelAvailable(key),
      )
    : []
