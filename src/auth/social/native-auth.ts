import { AppState } from 'react-native'
import { api, BASE } from '@/core/api/api'
import { FLAVOR_FEATURES } from '@/core/flavor'
import type { AppRole } from '@/core/logins/saved-logins'
import { NativeAuthCancelled } from './native-auth-cancelled'

// Both bindings are looked up at the first use: most people never need them.
type Wechat = typeof import('expo-native-wechat')
type Alipay = Pick<typeof import('@uiw/react-native-alipay'), 'authInfo' | 'setAlipayScheme'>

let isWechatRegistered = false

/** Asks the WeChat app for a one-time code. The role matters to the web flow only. */
export async function requestWechatAuth(_role: AppRole): Promise<{ code: string }> {
  assertSocialLogin()
  const wechat = await import('expo-native-wechat')
  await ensureWechatRegistered(wechat)
  if (!isYes(await wechat.isWechatInstalled())) throw new Error('未检测到微信客户端，请先安装微信')

  const request = { scope: 'snsapi_userinfo', state: 'qingheleju_wechat_login' }
  const { errCode, errStr, code } = await untilBack(wechat.sendAuthRequest(request)).then(
    ({ errorCode, errorStr, data }) => ({ errCode: errorCode, errStr: errorStr, code: data?.code }),
    readWechatError,
  )
  if (errCode === -2 || errCode === -4) throw new NativeAuthCancelled()
  if (!code) throw new Error(errStr || '微信授权未返回 code')
  return { code }
}

async function ensureWechatRegistered(wechat: Wechat) {
  if (isWechatRegistered) return
  const answer = await wechat.registerApp({
    appid: process.env.EXPO_PUBLIC_WECHAT_APP_ID ?? '',
    universalLink: `${process.env.EXPO_PUBLIC_WEB_ORIGIN || BASE}/`,
  })
  // No answer: another part of the app has registered it.
  if (answer !== undefined && !isYes(answer))
    throw new Error('微信登录暂不可用，请使用手机验证码登录')
  isWechatRegistered = true
}

/** The binding's types promise a boolean, its native side sends a record. */
const isYes = (answer: unknown) =>
  answer === true || (answer as { success?: boolean } | null)?.success === true

/** The binding throws what WeChat answers, with the number inside its text. */
function readWechatError(error: { code?: unknown; message?: string }) {
  const [, number, text = ''] =
    /^\[Native Wechat\]: \((-?\d+)\) (.*)$/s.exec(error.message ?? '') ?? []
  const errCode = Number(number ?? error.code)
  if (number === undefined && errCode !== -2 && errCode !== -4) throw error
  return { errCode, errStr: text === 'null' ? '' : text, code: undefined }
}

/** Time for WeChat to open, and to answer once the user is back, in ms. */
const OPENING = 10_000
const ANSWERING = 3000

/** Who comes back by the phone's own app switch brings no answer: that ends the wait as well. */
function untilBack<T>(answer: Promise<T>): Promise<T> {
  return new Promise((resolve, reject) => {
    const giveUp = () => reject(new NativeAuthCancelled())
    let timer = setTimeout(giveUp, OPENING)
    const subscription = AppState.addEventListener('change', (state) => {
      clearTimeout(timer)
      if (state === 'active') timer = setTimeout(giveUp, ANSWERING)
    })
    answer.then(resolve, reject).finally(() => {
      clearTimeout(timer)
      subscription.remove()
    })
  })
}

/** Asks the Alipay app for a one-time code. */
export async function requestAlipayAuth(_role: AppRole): Promise<{ authCode: string }> {
  assertSocialLogin()
  const request = await fetchAlipayAuthInfoStr()
  // The binding is its module's default export, whatever its types say.
  const module: unknown = await import('@uiw/react-native-alipay')
  const { default: alipay } = module as { default: Alipay }
  alipay.setAlipayScheme('qingheleju')
  const { resultStatus, result } = await alipay.authInfo(request)
  if (resultStatus === '6001') throw new NativeAuthCancelled()
  if (resultStatus !== '9000') throw new Error(`支付宝授权失败（${resultStatus}）`)
  return { authCode: parseAlipayAuthCode(result) }
}

async function fetchAlipayAuthInfoStr() {
  const answer = await api<{ authInfo?: string } | null>('/api/v1/auth/alipay/sdk-auth-info', {
    method: 'POST',
    body: {},
    noRetry: true,
  })
  if (!answer?.authInfo) throw new Error('支付宝授权参数获取失败')
  return answer.authInfo
}

function parseAlipayAuthCode(result?: string) {
  const value = /(?:^|&)auth_code=([^&]+)/.exec(result ?? '')?.[1]
  if (!value) throw new Error('支付宝授权结果缺少 auth_code')
  try {
    return decodeURIComponent(value)
  } catch {
    return value
  }
}

function assertSocialLogin() {
  if (!FLAVOR_FEATURES.socialLogin) {
    throw new Error('当前安装包未开通第三方登录，请使用手机验证码登录')
  }
}
