import { randomInt } from 'node:crypto'
import { CODE_MINUTES, CODES_A_DAY, SECONDS_BETWEEN_CODES } from '@/core/limits'
import { Refusal } from '../core/answer'
import { entryIn } from '../core/body'
import { DAY, localDate, MINUTE } from '../core/clock'
import { collection, type Db, type Row } from '../core/store'
import { sendSms, worded } from './sms-sending'

/** What a code is for: it opens nothing else. */
export type SmsScene = keyof typeof LOGINS | Purpose

type Purpose = keyof typeof CODE_PURPOSES

interface SmsCode extends Row {
  phone: string
  scene: SmsScene
  code: string
  /** The network address that asked, where a guest may ask. */
  sender?: string
  sentAt: number
  wrongTries: number
  /** Used, or replaced by a newer one. */
  isSpent: boolean
}

const smsCodes = collection<SmsCode>('sms_codes', ['phone', 'sender'])

/** The logins by code, whose message follows a template. */
const LOGINS = { login: '登录', admin: '登录管理后台', qr: '扫码登录' }

export const CODE_PURPOSES = {
  reset: '重置登录密码',
  bind: '绑定手机号',
  change_old: '验证原手机号',
  change_new: '绑定新手机号',
  verify: '实名认证',
  grant: '开通城市管理后台授权',
  hq_phone: '绑定总部账号手机号',
  payment_account: '变更企业收款账户',
}

/** Counted for logins and for other purposes by themselves: nobody can use up an owner's logins. */
const PER_DAY = CODES_A_DAY
const PER_SENDER = 60
const SENDER_MINUTES = 10
const WRONG_TRIES = 5
const KEPT_MS = 2 * DAY

interface Sending {
  phone: string
  scene: SmsScene
  now: number
  sender?: string
}

/**
 * Sends a new code, which replaces the last one for the same purpose. Throws a refusal when the
 * number has had enough of them, or cannot be reached: returned as the handler's `answer`, that
 * failure stays in the log.
 */
export function sendSmsCode(db: Db, { phone, scene, now, sender }: Sending): string {
  const codes = db(smsCodes)
  for (const { id } of codes.list(({ sentAt }) => sentAt <= now - KEPT_MS)) codes.remove(id)

  const sent = codes.list({ phone })
  const sameScene = sent.filter((code) => code.scene === scene)
  const sinceLast = now - (sameScene.at(-1)?.sentAt ?? Number.NEGATIVE_INFINITY)
  const wait = Math.ceil(SECONDS_BETWEEN_CODES - sinceLast / 1000)
  if (wait > 0) throw new Refusal(429, 'SMS_TOO_SOON', `验证码发送太频繁，请${wait}秒后再试`)
  const isLogin = scene in LOGINS
  const today = sent.filter(
    (code) => code.scene in LOGINS === isLogin && localDate(code.sentAt) === localDate(now),
  )
  if (today.length >= PER_DAY) {
    throw new Refusal(429, 'SMS_DAY_LIMIT', '该手机号今天获取验证码的次数已达上限，请明天再试')
  }
  const isRecent = ({ sentAt }: SmsCode) => sentAt > now - SENDER_MINUTES * MINUTE
  if (sender && codes.list({ sender }, isRecent).length >= PER_SENDER) {
    throw new Refusal(429, 'SMS_SENDER_LIMIT', '当前网络获取验证码过于频繁，请稍后再试')
  }

  const code = String(randomInt(1_000_000)).padStart(6, '0')
  const purpose = entryIn<string>(CODE_PURPOSES, scene)
  const text = purpose
    ? `您正在${purpose}，验证码${code}，${CODE_MINUTES}分钟内有效。请勿告诉他人。`
    : worded(db, 'login', { code })
  if (!sendSms({ db, now }, { phone, scene: { ...LOGINS, ...CODE_PURPOSES }[scene], text })) {
    throw new Refusal(400, 'SMS_NOT_SENT', '短信发送失败，请稍后重试')
  }
  const last = sameScene.at(-1)
  if (last) codes.update(last.id, { isSpent: true })
  codes.insert({ phone, scene, code, sender, sentAt: now, wrongTries: 0, isSpent: false })
  return code
}

/** The number of an account goes with its codes. Those sent since are of whoever has the number then. */
export function forgetCodesOf(db: Db, phone: string, until: number) {
  const old = db(smsCodes).list({ phone }, ({ sentAt }) => sentAt < until)
  for (const { id } of old) db(smsCodes).remove(id)
}

/** `sendSmsCode` as the whole work of a handler. */
export function answerWithSmsCode(db: Db, sending: Sending) {
  try {
    sendSmsCode(db, sending)
    return { ok: true }
  } catch (error) {
    if (error instanceof Refusal) return error.answer
    throw error
  }
}

/**
 * Uses a code up. When it is wrong, the handler returns the refusal's `answer` and does not throw
 * it: the attempt has to be counted.
 */
export function spendSmsCode(
  db: Db,
  { phone, scene, code, now }: Sending & { code: string },
): Refusal | undefined {
  const codes = db(smsCodes)
  const sent = codes.find(
    (one) =>
      one.phone === phone &&
      one.scene === scene &&
      !one.isSpent &&
      now < one.sentAt + CODE_MINUTES * MINUTE,
  )
  if (sent?.code === code) {
    codes.update(sent.id, { isSpent: true })
    return undefined
  }
  if (sent) {
    const wrongTries = sent.wrongTries + 1
    codes.update(sent.id, { wrongTries, isSpent: wrongTries >= WRONG_TRIES })
  }
  return new Refusal(400, 'SMS_CODE_INVALID', '验证码不正确或已过期')
}
