import { NO_ANSWER } from '@/core/api/api'
import { type FormErrors, inDialog, useForm } from '@/core/form/use-form'
import { useAction } from '@/core/query/use-action'
import { CardNumberField } from '@/core/ui/card-number-field'
import { Field } from '@/core/ui/field'
import { FormSheet } from '@/core/ui/form-sheet'
import { KindChoice } from '@/core/ui/record-kind'
import type { PayMethodType } from '../pay-method'
import { PAY_METHOD_KINDS } from './pay-method-kinds'
import { addPayMethod } from './pay-method-requests'

type Draft = { type: PayMethodType; name: string; account: string; bank: string }

const NEW_METHOD: Draft = { type: 'bank_card', name: '', account: '', bank: '' }

const methodErrors = ({ type, name, account, bank }: Draft): FormErrors<Draft> => ({
  name: name.trim() ? undefined : '请填写账户名称',
  account: account.trim() ? undefined : PAY_METHOD_KINDS[type].account.missing,
  bank: type === 'bank_card' && !bank.trim() ? '请填写开户行' : undefined,
})

/** `isFirst` says that the family has no other pay method yet. */
type Props = { isFirst: boolean; onClose: () => void }

export function PayMethodForm({ isFirst, onClose }: Props) {
  const form = useForm(NEW_METHOD, methodErrors)
  const save = useAction(
    ({ type, name, account, bank }: Draft) =>
      addPayMethod({
        type,
        label: name.trim(),
        accountNo: account.trim(),
        bankName: bank.trim() || undefined,
        isDefault: isFirst,
      }),
    { failed: { title: '绑定失败', otherwise: NO_ANSWER }, onDone: onClose },
  )
  const kind = PAY_METHOD_KINDS[form.values.type]
  const isCard = form.values.type === 'bank_card'
  const AccountField = isCard ? CardNumberField : Field

  return (
    <FormSheet
      title="添加支付方式"
      hasWork={form.hasWork}
      submit={{
        label: '确认绑定',
        busyLabel: '绑定中…',
        busy: save.isBusy,
        onPress: () => form.submit(save.run, inDialog),
      }}
      onClose={onClose}
    >
      <KindChoice kinds={PAY_METHOD_KINDS} label="支付方式" {...form.choice('type')} />
      <Field label="账户名称" placeholder={kind.nameExample} {...form.text('name')} />
      {isCard ? (
        <Field label="开户银行" placeholder="如 招商银行北京望京支行" {...form.text('bank')} />
      ) : null}
      <AccountField
        label={kind.account.label}
        placeholder={kind.account.placeholder}
        {...form.text('account')}
      />
    </FormSheet>
  )
}
