import { fmtDateTime, safeRender } from '@/core/format/format'
import { entryIn } from '@/core/format/safe'
import type { IconName } from '@/core/ui/icon/glyphs'
import type { ColorToken } from '@/core/ui/theme'
import type { ChannelCode, PayChannel } from './pay-channel'

type Presentation = { label: string; description: string; icon: IconName; tone: ColorToken }

const PRESENTATIONS: Record<ChannelCode, Presentation> = {
  wechat: {
    label: '微信支付',
    description: 'App/JSAPI 支付 · APIv3（默认禁用）',
    icon: 'weixin',
    tone: 'success',
  },
  alipay: {
    label: '支付宝',
    description: '当面付/手机网站支付 · RSA2',
    icon: 'alipay',
    tone: 'info',
  },
  payout: {
    label: '代付渠道（提现打款）',
    description: '商家转账/批量付款/银行代付',
    icon: 'money-bill-transfer',
    tone: 'warning',
  },
  bank: {
    label: '银行收款',
    description: '线下收款信息展示 · 不自动到账、不接网银接口',
    icon: 'building-columns',
    tone: 'brand',
  },
}

export const presentationOf = (channel: string) =>
  entryIn(PRESENTATIONS, channel) ?? PRESENTATIONS.wechat

const GROUPS = {
  payment: '收款支付',
  oauth: '提现授权（OAuth）',
  payout: '代付打款',
  bank: '银行收款',
}

export const groupsOf = ({ fields }: PayChannel) =>
  Object.entries(GROUPS)
    .map(([key, title]) => ({ title, fields: fields?.filter(({ group }) => group === key) ?? [] }))
    .filter((group) => group.fields.length > 0)

const CALLBACKS = ['oauthRedirectUri', 'notifyUrl', 'returnUrl']
const NOT_COUNTED = [...CALLBACKS, 'sandbox', 'sandboxAppId', 'gateway', 'qrCodeKey', 'accountType']

/** Whether a channel's configuration is complete, as it is saved and not as it is being typed. */
export function isComplete({ realReady, fields, config }: PayChannel) {
  if (typeof realReady === 'boolean') return realReady
  const counted = fields?.filter(
    ({ key, type }) => type !== 'readonly' && !NOT_COUNTED.includes(key),
  )
  return !!counted?.length && counted.every(({ key }) => config?.[key]?.trim())
}

export const isInsecure = (address = '') => !/^(https:\/\/|$)/i.test(address.trim())

export const hasInsecureCallback = ({ fields }: PayChannel, values: Record<string, unknown>) =>
  !!fields?.some(({ key }) => CALLBACKS.includes(key) && isInsecure(safeRender(values[key])))

export const isSandbox = (value: string) => value.toLowerCase() !== 'false'

export function modeQuestion(channel: string, toSandbox: boolean) {
  const name = entryIn(PRESENTATIONS, channel)?.label ?? channel
  const mode = toSandbox ? '沙箱（模拟支付模式）' : '生产（真实渠道）'
  return `确认将「${name}」切换为${mode}？\n沙箱为非真实扣款，生产将对接真实渠道，请确认已就绪。`
}

const PRODUCT_NOTES = new Map([
  ['wechat JSAPI', '公众号/小程序内调起'],
  ['wechat H5', '网页跳转（已打通）'],
  ['wechat NATIVE', 'Native 扫码支付'],
  ['wechat APP', '需原生 SDK 调起'],
  ['alipay 当面付', '扫码支付（已打通）'],
  ['alipay 手机网站支付', '网页跳转（已打通）'],
  ['alipay 电脑网站支付', 'PC 网页跳转'],
  ['alipay APP支付', '需原生 SDK 调起'],
])

export function productNote(channel: string, option: string) {
  const text = PRODUCT_NOTES.get(`${channel} ${option}`) ?? ''
  if (/app/i.test(option)) {
    return { text: `${text}（该方式需 APP 上架后由原生端调起）`, tone: 'warning' } as const
  }
  return { text, tone: text.includes('已打通') ? 'success' : 'muted' } as const
}

export function lastSaved({ updatedByName, updatedAt = '' }: PayChannel) {
  if (!updatedByName) return '尚未配置'
  const time = Number.isNaN(Date.parse(updatedAt)) ? '' : fmtDateTime(updatedAt)
  return `上次更新：${updatedByName} · ${time}`
}
