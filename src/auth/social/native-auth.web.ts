import { BASE } from '@/core/api/api'
import { FLAVOR_FEATURES } from '@/core/flavor'
import type { AppRole } from '@/core/logins/saved-logins'
import { openPageWindow } from '@/core/shell/page-window'
import type { OAuthChannel } from './channels'
import { NativeAuthCancelled } from './native-auth-cancelled'
import { authorisationPage } from './social-requests'

export const requestWechatAuth = async (role: AppRole) => ({
  code: await authorize('wechat', role),
})

export const requestAlipayAuth = async (role: AppRole) => ({
  authCode: await authorize('alipay', role),
})

/** Sends the user to the service's own page and waits for the code that comes from there. */
async function authorize(channel: OAuthChannel, role: AppRole) {
  if (!FLAVOR_FEATURES.socialLogin) {
    throw new Error('当前安装包未开通第三方登录，请使用手机验证码登录')
  }
  const page = openPageWindow()
  try {
    const address = await authorisationPage(channel, role)
    if (!page) return await leaveFor(address)
    page.location.replace(address)
    return await codeFrom(page, channel)
  } finally {
    page?.close()
  }
}

/** How often to look whether the window is closed, and how long its last message may take, in ms. */
const LOOK = 400

function codeFrom(page: Window, channel: OAuthChannel) {
  return new Promise<string>((resolve, reject) => {
    const listener = ({ source, origin, data }: MessageEvent) => {
      if (source !== page || origin !== new URL(BASE).origin) return
      if (data?.type !== 'qingheleju-auth' || data.channel !== channel) return
      end()
      if (typeof data.code === 'string' && data.code) resolve(data.code)
      else if (data.error === 'cancelled') reject(new NativeAuthCancelled())
      else reject(new Error(typeof data.error === 'string' ? data.error : ''))
    }
    const watch = setInterval(() => {
      if (!page.closed) return
      clearInterval(watch)
      setTimeout(() => {
        end()
        reject(new NativeAuthCancelled(false))
      }, LOOK)
    }, LOOK)
    const end = () => {
      clearInterval(watch)
      window.removeEventListener('message', listener)
    }
    window.addEventListener('message', listener)
  })
}

/** The way without a second window: the service's page leads back through "/auth-callback". */
function leaveFor(address: string) {
  window.location.assign(address)
  return new Promise<string>((_, reject) => {
    // The browser's back button may bring this page back as it was left.
    window.addEventListener('pageshow', () => reject(new NativeAuthCancelled()), { once: true })
  })
}
