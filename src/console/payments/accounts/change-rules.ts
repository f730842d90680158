import { inChina } from '@/core/format/china-time'
import { palette } from '@/core/ui/theme'
import type { Point } from '@/device/signature/signature-frame'
import { ACTION_NAMES, currentType, metaOf, PAYMENT_ACCOUNT_FIELDS } from './account-types'
import {
  type AccountType,
  DETAIL_KEYS,
  type DetailKey,
  type PaymentAccount,
  READ_AS,
} from './payment-account'

export type Change =
  | { mode: 'create'; account?: undefined }
  | { mode: 'edit' | 'disable' | 'enable'; account: PaymentAccount }

export const hasForm = ({ mode }: Change) => mode === 'create' || mode === 'edit'

export type AccountForm = Record<DetailKey, string> & {
  type: AccountType
  label: string
  /** The picture that was uploaded since the wizard was opened. */
  photo?: { key: string; url: string }
}

export function formOfAccount(account?: PaymentAccount): AccountForm {
  const details = DETAIL_KEYS.map((key) => [key, String(account?.[READ_AS[key]] ?? '')])
  return {
    ...(Object.fromEntries(details) as Record<DetailKey, string>),
    type: currentType(account?.type) ?? 'corporate',
    label: account?.label ?? '',
  }
}

export const accountErrors = ({ label, type }: AccountForm) => ({
  label: label.trim() ? undefined : '请填写账户名称',
  type: currentType(type) ? undefined : '收款方式无效',
})

const photoOf = ({ type, photo }: AccountForm) => (type === 'wecom' ? photo : undefined)

/**
 * The body of a change. A new account gets only what its confirmation shows, whatever was typed for
 * another type.
 */
export function changeBody(change: Change, form: AccountForm) {
  if (!hasForm(change)) return {}
  const keys =
    change.mode === 'create' ? PAYMENT_ACCOUNT_FIELDS[form.type].map(({ key }) => key) : DETAIL_KEYS
  return {
    type: form.type,
    label: form.label.trim(),
    ...Object.fromEntries(keys.map((key) => [key, form[key].trim()]).filter(([, text]) => text)),
    photoKey: photoOf(form)?.key,
  }
}

/** What the operator reads before signing. The backend words the evidence itself. */
export function confirmationText(change: Change, form: AccountForm, now?: number) {
  const { mode, account } = change
  const accountType = currentType(account?.type)
  const particulars = hasForm(change)
    ? [
        `账户类型：${metaOf(form.type).name}`,
        ...PAYMENT_ACCOUNT_FIELDS[form.type]
          .filter(({ key }) => form[key].trim())
          .map(({ key, label }) => `${label}：${form[key].trim()}`),
        ...(photoOf(form) ? ['收款码图片：已上传'] : []),
      ]
    : [`账户类型：${accountType ? metaOf(accountType).name : ''}`, '操作人账号：当前后台账号']
  return [
    `操作类型：${ACTION_NAMES[mode === 'edit' ? 'change' : mode]}`,
    `账户名称：${form.label}`,
    ...particulars,
    `操作时间：${inChina(now).format('YYYY/M/D HH:mm:ss')}`,
    '',
    '平台声明：该账户为公司经营收款账户，资金变动责任由操作人承担。',
  ].join('\n')
}

/** Whether a refusal sends back to the first step: signing again does not mend it. */
export const leadsToFirstStep = (message: string) =>
  /验证码|短信|核验|校验|格式|账号|信用代码|身份证|法人|商户|联行号/.test(message)

export const PAD_HEIGHT = 190

/** The handwriting as an SVG document; "" while it holds nothing but taps. */
export function signatureDocument(handwriting: { strokes: Point[][]; width: number }) {
  const width = handwriting.width || 320
  const paths = handwriting.strokes
    .filter((stroke) => stroke.length > 1)
    .map((stroke) => {
      const d = stroke.map(({ x, y }, at) => `${at ? 'L' : 'M'} ${x.toFixed(1)} ${y.toFixed(1)}`)
      return `<path d="${d.join(' ')}" fill="none" stroke="${palette.documentInk}" stroke-width="2.5" stroke-linecap="round" stroke-linejoin="round"/>`
    })
  if (paths.length === 0) return ''
  const size = `width="${width}" height="${PAD_HEIGHT}" viewBox="0 0 ${width} ${PAD_HEIGHT}"`
  return `<svg xmlns="http://www.w3.org/2000/svg" ${size}>${paths.join('')}</svg>`
}
