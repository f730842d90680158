import { Refusal } from '../core/answer'
import { accounts } from '../core/auth'
import { choiceField, type Fields, textField } from '../core/body'
import type { Area } from '../core/platform'
import { senderOf } from '../core/sender'
import { isProduction } from '../meta/env'
import { spendCaptcha } from './captcha'
import type { Arrival } from './log-in'
import { type SmsScene, sendSmsCode } from './sms-codes'

const PUBLIC_SCENES = ['login', 'reset', 'bind', 'change_old', 'change_new'] as const

/** The requests for an SMS code: each uses up one captcha. */
export const sms: Area = {
  name: 'sms',
  routes(api) {
    api.post('/api/v1/sms/send', 'public', (call) => {
      const refusal = '参数 scene 缺失或格式不正确'
      return answerSend(call, choiceField(call.body.scene, PUBLIC_SCENES, refusal))
    })

    api.post('/api/v1/auth/sms', 'public', (call) => answerSend(call, 'verify'))

    api.post('/api/v1/auth/admin-sms-send', 'public', (call) =>
      answerSend(call, 'admin', (phone) => {
        const account = call.db(accounts).find({ role: 'admin', phone })
        if (!account) throw new Refusal(400, 'NO_CONSOLE_ACCOUNT', '该手机号未绑定管理账号')
        const { needCard = false, needOnboard = false } = account
        return { needCard, needOnboard }
      }),
    )
  },
}

interface Asked extends Arrival {
  body: Fields
}

function answerSend(
  { db, now, body, request }: Asked,
  scene: SmsScene,
  check: (phone: string) => object = () => ({}),
) {
  const phone = textField(body, 'phone').trim()
  if (!/^1\d{10}$/.test(phone)) throw new Refusal(400, 'BAD_PHONE', '请输入正确的11位手机号')
  const refusal = spendCaptcha(db, body, now)
  if (refusal) return refusal.answer
  try {
    const more = check(phone)
    const code = sendSmsCode(db, { phone, scene, now, sender: senderOf(request) })
    return { ok: true, ...more, ...(!isProduction() && { devCode: code }) }
  } catch (error) {
    // Returned, so that the captcha stays used: one captcha asks about one number.
    if (error instanceof Refusal) return error.answer
    throw error
  }
}
