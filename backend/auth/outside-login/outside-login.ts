import { Answer, Refusal } from '../../core/answer'
import { accounts } from '../../core/auth'
import { textField } from '../../core/body'
import type { Area } from '../../core/platform'
import { readSetting } from '../../core/settings'
import type { Db } from '../../core/store'
import { assertTestSystem } from '../../meta/test-page'
import { appRole } from '../fields'
import { logInOnce, register } from '../log-in'
import { authorisationPage, expiredPage } from './authorisation-page'
import { givePass, readPass, usePass } from './passes'

/** Who can be chosen on the authorisation page: the same choice reaches the same account. */
export const OUTSIDE_USERS = [
  { id: 'user-1', name: '小满' },
  { id: 'user-2', name: '阿川' },
  { id: 'user-3', name: '云姐' },
]

const AUTH = '/api/v1/auth'
const PAGE = `${AUTH}/authorize`

const CHANNELS = {
  wechat: { name: '微信', path: `${AUTH}/oauth/wechat`, field: 'code' },
  alipay: { name: '支付宝', path: `${AUTH}/alipay`, field: 'authCode' },
}

type Channel = keyof typeof CHANNELS

/** Logins through WeChat and Alipay, and the page that stands in for both apps in browsers. */
export const outsideLogin: Area = {
  name: 'outside-login',
  routes(api) {
    for (const channel of ['wechat', 'alipay'] satisfies Channel[]) {
      const { name, path, field } = CHANNELS[channel]

      api.post(`${path}/mobile`, 'public', (call) =>
        logInOnce(call, () => {
          const { db, now, body } = call
          assertOn(db, channel)
          const role = appRole(body.role)
          const pass = usePass(db, now, textField(body, field))
          if (pass?.channel !== channel || !('userId' in pass)) {
            throw new Refusal(400, 'AUTH_CODE_INVALID', `${name}授权已失效，请重新授权`)
          }
          const { userId } = pass
          const account = db(accounts).find(
            (one) => one.role === role && one.outsideIds?.[channel] === userId,
          )
          if (account) return { account }
          const nickname = OUTSIDE_USERS.find(({ id }) => id === userId)?.name
          const who = { role, outsideIds: { [channel]: userId } }
          return { account: register(db, { ...who, createdAt: now }, nickname), isNewUser: true }
        }),
      )

      api.post(`${path}/start`, 'public', ({ db, now, body }) => {
        assertOn(db, channel)
        assertTestSystem('网页端暂未开通第三方登录')
        const ticket = givePass(db, now, { channel, role: appRole(body.role) })
        return new Answer(200, { url: `${PAGE}?ticket=${ticket}` }, { 'cache-control': 'no-store' })
      })
    }

    // The request as the Alipay app takes it. It is unsigned: this system is no merchant there.
    api.post(`${CHANNELS.alipay.path}/sdk-auth-info`, 'public', ({ db, now }) => {
      assertOn(db, 'alipay')
      const authInfo = new URLSearchParams({
        apiname: 'com.alipay.account.auth',
        method: 'alipay.open.auth.sdk.code.get',
        app_id: 'test',
        app_name: 'mc',
        auth_type: 'AUTHACCOUNT',
        biz_type: 'openservice',
        pid: 'test',
        product_id: 'APP_FAST_LOGIN',
        scope: 'kuaijie',
        target_id: String(now),
      })
      return { authInfo: authInfo.toString() }
    })

    api.get(PAGE, 'public', ({ db, now, query }) => {
      assertTestSystem()
      const ticket = query.get('ticket') ?? ''
      const pass = readPass(db, now, ticket)
      if (!pass || !('role' in pass)) return expiredPage()
      const { channel, role } = pass
      const { name, path, field } = CHANNELS[channel]
      const data = { ticket, channel, role, login: `${path}/mobile`, field }
      return authorisationPage({ data, channelName: name, users: OUTSIDE_USERS })
    })

    api.post(PAGE, 'public', ({ db, now, body }) => {
      assertTestSystem()
      const pass = usePass(db, now, textField(body, 'ticket'))
      const user = OUTSIDE_USERS.find(({ id }) => id === body.userId)
      if (!pass || !('role' in pass) || !user) {
        throw new Refusal(400, 'TICKET_INVALID', '授权链接已失效，请返回晴禾乐居重新登录')
      }
      const code = givePass(db, now, { channel: pass.channel, userId: user.id })
      return new Answer(200, { code }, { 'cache-control': 'no-store' })
    })
  },
}

/** The site configuration offers WeChat when it says so, Alipay unless it says no. */
function assertOn(db: Db, channel: Channel) {
  const switches = readSetting(db, 'social_login') as Partial<Record<Channel, unknown>> | undefined
  const isOn = channel === 'wechat' ? switches?.wechat === true : switches?.alipay !== false
  if (isOn) return
  const text = `${CHANNELS[channel].name}登录暂未开放，请使用手机验证码登录`
  throw new Refusal(400, 'CHANNEL_OFF', text)
}
