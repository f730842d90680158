import type { ReactNode } from 'react'
import { type Form, type FormErrors, inDialog } from '@/core/form/use-form'
import { useAction } from '@/core/query/use-action'
import { CardNumberField } from '@/core/ui/card-number-field'
import { Field } from '@/core/ui/field'
import { FormSheet } from '@/core/ui/form-sheet'
import { KindChoice } from '@/core/ui/record-kind'
import type { PayoutType } from './earnings-records'
import { bindPayoutAccount } from './earnings-requests'
import { PAYOUT_TYPES } from './payout-types'

const NUMBER_EXAMPLES: Record<PayoutType, string> = {
  alipay: '支付宝账号/手机号',
  wechat: '微信号/绑定手机号',
  bank_card: '请输入卡号',
}

export type AccountValues = { type: PayoutType; label: string; accountNo: string; bankName: string }

const UNTYPED = { label: '', accountNo: '', bankName: '' }

export const NEW_ACCOUNT: AccountValues = { type: 'alipay', ...UNTYPED }

export const accountErrors = (values: AccountValues): FormErrors<AccountValues> => ({
  label: values.label.trim() ? undefined : '请填写账户名称',
  accountNo: values.accountNo.trim() ? undefined : '请填写账号/卡号',
  bankName: values.type === 'bank_card' && !values.bankName.trim() ? '请填写开户行' : undefined,
})

type Props = {
  visible: boolean
  form: Form<AccountValues>
  isFirst: boolean
  onBound: (id?: number) => Promise<void>
  onClose: () => void
}

/** Stays mounted while it is closed: a binding under way is still the only one. */
export function BindSheet({ visible, form, isFirst, onBound, onClose }: Props) {
  const bind = useAction(
    async ({ type, label, accountNo, bankName }: AccountValues) => {
      const { id } = await bindPayoutAccount({
        type,
        label: label.trim(),
        accountNo: accountNo.trim(),
        // A branch that was typed before the kind was changed is not this account's.
        bankName: type === 'bank_card' ? bankName.trim() : undefined,
        isDefault: isFirst,
      })
      // The choice changes before the sheet below is free again: it must not send money to the
      // former one.
      await onBound(id)
    },
    {
      failed: { title: '绑定失败', otherwise: '请稍后重试' },
      onDone() {
        form.set(UNTYPED)
        onClose()
      },
    },
  )

  if (!visible) return null
  return (
    <FormSheet
      title="绑定提现账户"
      hasWork={false}
      staysOnBackdrop={form.isChanged}
      submit={{
        label: '确认绑定',
        busyLabel: '绑定中…',
        busy: bind.isBusy,
        onPress: () => form.submit(bind.run, inDialog),
      }}
      onClose={onClose}
    >
      <AccountFields form={form} />
    </FormSheet>
  )
}

type FieldsProps = {
  form: Form<AccountValues>
  /** Stands in for the number, where that is not typed. */
  children?: ReactNode
}

export function AccountFields({ form, children }: FieldsProps) {
  const { type } = form.values
  const isCard = type === 'bank_card'
  const NumberField = isCard ? CardNumberField : Field
  return (
    <>
      <KindChoice kinds={PAYOUT_TYPES} label="账户类型" {...form.choice('type')} />
      <Field
        label="账户名称"
        placeholder={isCard ? '如 工商银行储蓄卡' : '如 我的支付宝'}
        {...form.text('label')}
      />
      {isCard ? (
        <Field label="开户银行" placeholder="如 工商银行北京朝阳支行" {...form.text('bankName')} />
      ) : null}
      {children ?? (
        <NumberField
          label={isCard ? '银行卡号' : '账号'}
          placeholder={NUMBER_EXAMPLES[type]}
          autoCapitalize="none"
          autoCorrect={false}
          {...form.text('accountNo')}
        />
      )}
    </>
  )
}
