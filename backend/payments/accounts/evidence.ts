import type { SignedAction } from '@/console/payments/accounts/payment-account'
import { localTime, secondOf } from '../../core/clock'
import { maskedIdCardNo } from '../../core/masks'
import type { Secrets } from '../../core/secrets'
import type { Db } from '../../core/store'
import { detailsOf, typeName } from './account-details'
import { accountVersions, type CollectionAccount, confirmations } from './account-record'

/** Who changes an account, from where and when. */
export interface Witness {
  db: Db
  secrets: Secrets
  now: number
  operator_name: string
  ip_address?: string
}

export const ACTION_NAMES: Record<SignedAction, string> = {
  create: '新增',
  change: '变更',
  disable: '停用',
  enable: '启用',
}

/** A time as the consoles show it: they change nothing about it. */
export const plainTime = (time: number) => secondOf(localTime(time))

/** `shown` is read by all who see the account; a change of `value` counts even where it hides that. */
type Fact = { label: string; value: string; shown?: string }

function signedFacts(secrets: Secrets, account: CollectionAccount): Fact[] {
  const { label, type, details, photoKey = '' } = account
  return [
    { label: '账户名称', value: label },
    { label: '账户类型', value: typeName(type) },
    ...detailsOf(type).map(({ key, label }): Fact => {
      const stored = details[key] ?? ''
      if (key !== 'legalPersonIdCard' || !stored) return { label, value: stored }
      const value = secrets.unlock(stored)
      return { label, value, shown: maskedIdCardNo(value) }
    }),
    { label: '收款码图片', value: photoKey, shown: photoKey && '已上传' },
  ]
}

const shownOf = (fact?: Fact) => fact?.shown ?? fact?.value ?? ''

const traceOf = ({ now, operator_name, ip_address }: Witness, { id }: CollectionAccount) => ({
  account_id: id,
  created_at: plainTime(now),
  operator_name,
  ip_address,
})

export function keepVersion(
  witness: Witness,
  account: CollectionAccount,
  before?: CollectionAccount,
) {
  const { db, secrets } = witness
  const factsOf = (one: CollectionAccount): Fact[] => [
    ...signedFacts(secrets, one),
    { label: '状态', value: one.status === 'active' ? '启用' : '停用' },
    { label: '默认账户', value: one.is_default ? '是' : '否' },
  ]
  const old = before ? factsOf(before) : []
  db(accountVersions).insert({
    ...traceOf(witness, account),
    version: db(accountVersions).count({ account_id: account.id }) + 1,
    changed_fields: factsOf(account).flatMap((fact, at) =>
      fact.value === (old[at]?.value ?? '')
        ? []
        : { label: fact.label, from: shownOf(old[at]), to: shownOf(fact) },
    ),
  })
}

export function keepConfirmation(
  witness: Witness,
  account: CollectionAccount,
  { action, signatureKey }: { action: SignedAction; signatureKey: string },
) {
  const trace = traceOf(witness, account)
  const lines = [
    `操作类型：${ACTION_NAMES[action]}`,
    ...signedFacts(witness.secrets, account)
      .filter(({ value }) => value)
      .map((fact) => `${fact.label}：${shownOf(fact)}`),
    `操作人：${trace.operator_name}`,
    `操作时间：${trace.created_at}`,
    '',
    '平台声明：该账户为公司经营收款账户，资金变动责任由操作人承担。',
  ]
  witness.db(confirmations).insert({
    ...trace,
    action,
    signatureKey,
    sms_verified_at: trace.created_at,
    confirm_text: lines.join('\n'),
  })
}
