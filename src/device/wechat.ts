import { AppState } from 'react-native'
import { BASE } from '@/core/api/base'

type Wechat = typeof import('expo-native-wechat')

let isRegistered = false

/**
 * The binding to this phone's WeChat app, looked up at the first use: most people never need it.
 * Null when WeChat does not accept this app.
 */
export async function registeredWechat(): Promise<Wechat | null> {
  const wechat = await import('expo-native-wechat')
  if (isRegistered) return wechat
  const answer = await wechat.registerApp({
    appid: process.env.EXPO_PUBLIC_WECHAT_APP_ID ?? '',
    universalLink: `${process.env.EXPO_PUBLIC_WEB_ORIGIN || BASE}/`,
  })
  // No answer: the binding has done it before.
  if (answer !== undefined && !isYes(answer)) return null
  isRegistered = true
  return wechat
}

export const hasWechatApp = async (wechat: Wechat) => isYes(await wechat.isWechatInstalled())

/** Whether the binding says yes. Its types promise a boolean, its native side sends a record. */
const isYes = (answer: unknown) =>
  answer === true || (answer as { success?: boolean } | null)?.success === true

interface WechatWord<Data> {
  errCode?: number
  errStr: string
  data?: Data
}

/** WeChat did not open, or its user came back by the phone's own app switch. */
export class WechatSilence extends Error {
  readonly hasOpened: boolean

  constructor(hasOpened: boolean) {
    super('微信未返回结果')
    this.name = 'WechatSilence'
    this.hasOpened = hasOpened
  }
}

interface Binding<Data> {
  errorCode?: number
  errorStr?: string | null
  data?: Data
}

/** Gives what WeChat says to a request, `patience` ms after the user is back at the latest. */
export const wordOfWechat = <Data>(
  request: Promise<Binding<Data>>,
  patience: number,
): Promise<WechatWord<Data>> =>
  untilBack(request, patience).then(
    ({ errorCode, errorStr, data }) => ({ errCode: errorCode, errStr: errorStr ?? '', data }),
    readRefusal,
  )

/** Reads a refusal. The binding throws what WeChat answers, with the number inside its text. */
function readRefusal(error: { code?: unknown; message?: string }) {
  const [, number, text = ''] =
    /^\[Native Wechat\]: \((-?\d+)\) (.*)$/s.exec(error.message ?? '') ?? []
  const errCode = Number(number ?? error.code)
  if (number === undefined && errCode !== -2 && errCode !== -4) throw error
  return { errCode, errStr: text === 'null' ? '' : text }
}

/** How long WeChat may take to open, in ms. */
const OPENING = 10_000

function untilBack<T>(answer: Promise<T>, patience: number): Promise<T> {
  return new Promise((resolve, reject) => {
    let timer = setTimeout(() => reject(new WechatSilence(false)), OPENING)
    const subscription = AppState.addEventListener('change', (state) => {
      clearTimeout(timer)
      if (state === 'active') timer = setTimeout(() => reject(new WechatSilence(true)), patience)
    })
    answer.then(resolve, reject).finally(() => {
      clearTimeout(timer)
      subscription.remove()
    })
  })
}
