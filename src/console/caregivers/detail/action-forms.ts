import { parseNumber } from '@/console/kit'
import type { FormErrors } from '@/core/form/use-form'
import type { AccountAction } from '../account/account-requests'

export const BAN_CHOICES = [
  ...[1, 7, 30].map((days) => ({ key: days, label: `${days}天` })),
  { key: Infinity, label: '永久' },
]

export const EMPTY_FORM = { days: 7, delta: '', reason: '' }

type Values = typeof EMPTY_FORM

type ActionForm = {
  title: string
  /** A signed number that is asked for: its label, what to type, and the error without one. */
  delta?: [label: string, placeholder: string, missing: string]
  /** The reason's label, and whether a reason must be given. */
  reason: [label: string, isRequired: boolean]
  request: (values: { days: number; delta: number; reason: string }) => AccountAction
}

export type FormKind = 'ban' | 'restrict' | 'score' | 'balance'

export const ACTION_FORMS: Record<FormKind, ActionForm> = {
  ban: {
    title: '封禁护工账号',
    reason: ['封禁原因', true],
    request: ({ days, reason }) =>
      days === Infinity
        ? { action: 'ban', permanent: true, confirm: true, reason }
        : { action: 'ban', days, reason },
  },
  restrict: {
    title: '限制接单',
    reason: ['暂停接单原因', false],
    request: ({ reason }) => ({ action: 'restrict', restricted: true, reason }),
  },
  score: {
    title: '行为分调整',
    delta: ['分值变动', '分值变动（正数加分 / 负数扣分）', '请输入非零分值变动'],
    reason: ['奖惩原因', true],
    request: ({ delta, reason }) => ({ action: 'adjust-score', delta, reason }),
  },
  balance: {
    title: '账户余额调整',
    delta: ['调整金额', '调整金额（正数增加 / 负数扣减）', '请输入非零调整金额'],
    reason: ['调整原因', true],
    request: ({ delta, reason }) => ({ action: 'adjust-balance', delta, reason, confirm: true }),
  },
}

export function actionErrors(kind: FormKind, values: Values): FormErrors<Values> {
  const { delta, reason } = ACTION_FORMS[kind]
  const [label, isRequired] = reason
  return {
    delta: parseNumber(values.delta) ? undefined : delta?.[2],
    reason: isRequired && !values.reason.trim() ? `请填写${label}` : undefined,
  }
}

export const requestOf = (kind: FormKind, { days, delta, reason }: Values) =>
  ACTION_FORMS[kind].request({ days, delta: parseNumber(delta) ?? 0, reason: reason.trim() })

/** The question before an action. Only money is asked about once more. */
export function questionOf(request: AccountAction) {
  if (request.action !== 'adjust-balance') return undefined
  const amount = `${request.delta > 0 ? '+' : ''}${request.delta}`
  const text = `确认调整护工余额 ${amount} 元？此操作将留痕并二次校验。`
  return { title: '高危操作确认', text, yes: '确认执行', danger: true } as const
}
