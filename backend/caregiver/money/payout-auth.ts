import type { PayoutAuthConfig } from '@/caregiver/account/payout/payout-requests'
import {
  authorisationPage,
  bindingScript,
  expiredPage,
} from '../../auth/outside-login/authorisation-page'
import { givePass, readPass, usePass } from '../../auth/outside-login/passes'
import { Answer, Refusal } from '../../core/answer'
import { textField } from '../../core/body'
import type { Area } from '../../core/platform'
import { isProduction } from '../../meta/env'
import { assertTestSystem } from '../../meta/test-page'
import { bindPayoutAccount, maskedNumber, payoutAccounts } from './payout-accounts'

const AUTH = '/api/v1/caregiver/payout-auth'
const PAGE = `${AUTH}/authorize`

/** The channels, with the keys that a real authorisation would need. */
const CHANNELS = {
  alipay: { name: '支付宝', keys: ['appId', 'privateKey', 'alipayPublicKey', 'oauthRedirectUri'] },
  wechat: { name: '微信', keys: ['appid', 'oauthSecret', 'oauthRedirectUri'] },
}

type Channel = keyof typeof CHANNELS

const PAYEES = [
  { id: '2088000000005216', name: '小满' },
  { id: '2088000000007340', name: '阿川' },
]

const configOf = (channel: Channel) =>
  isProduction()
    ? { configured: false, missing: CHANNELS[channel].keys }
    : { configured: true, missing: [] }

/** Binds an Alipay or WeChat account on a page that stands in for the channel's own. */
export const payoutAuth: Area = {
  name: 'payout-auth',
  routes(api, _blobs, { secrets }) {
    api.get(
      `${AUTH}/config`,
      'caregiver',
      (): PayoutAuthConfig => ({ alipay: configOf('alipay'), wechat: configOf('wechat') }),
    )

    for (const channel of ['alipay', 'wechat'] satisfies Channel[]) {
      api.get(`${AUTH}/${channel}/authorize-url`, 'caregiver', ({ db, now, caller }) => {
        const { configured, missing } = configOf(channel)
        if (!configured) {
          const text = '该渠道官方授权尚未配置'
          throw new Refusal(400, 'PAYOUT_PROVIDER_NOT_CONFIGURED', text, { missing })
        }
        const ticket = givePass(db, now, { channel, payee: caller.id })
        return new Answer(200, { url: `${PAGE}?ticket=${ticket}` }, { 'cache-control': 'no-store' })
      })
    }

    api.get(PAGE, 'public', ({ db, now, query }) => {
      assertTestSystem()
      const ticket = query.get('ticket') ?? ''
      const pass = readPass(db, now, ticket)
      if (!pass || !('payee' in pass)) return expiredPage('绑定')
      const channelName = CHANNELS[pass.channel].name
      const page = { purpose: '收款', script: SCRIPT }
      return authorisationPage({ ...page, data: { ticket }, channelName, users: PAYEES })
    })

    api.post(PAGE, 'public', ({ db, now, body }) => {
      assertTestSystem()
      const pass = usePass(db, now, textField(body, 'ticket'))
      const user = PAYEES.find(({ id }) => id === body.userId)
      if (!pass || !('payee' in pass) || !user) {
        throw new Refusal(400, 'TICKET_INVALID', '授权链接已失效，请返回晴禾乐居重新绑定')
      }
      const { channel: type, payee: caregiver_id } = pass
      if (!db(payoutAccounts).find({ caregiver_id, type, account_no: maskedNumber(user.id) })) {
        const label = `${user.name}的${CHANNELS[type].name}`
        bindPayoutAccount({ db, secrets }, caregiver_id, { type, label, accountNo: user.id })
      }
      return { ok: true }
    })
  },
}

const SCRIPT = bindingScript({
  cancelled: '已取消授权，请返回晴禾乐居。',
  bound: '绑定成功，请返回晴禾乐居。',
})
