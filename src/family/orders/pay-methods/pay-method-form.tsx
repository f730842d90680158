import { useMutation } from '@tanstack/react-query'
import { useState } from 'react'
import { messageOf } from '@/core/api/api'
import { showAlert } from '@/core/dialogs/dialog-bus'
import { Field } from '@/core/ui/field'
import { FormSheet } from '@/core/ui/form-sheet'
import { KindChoice } from '@/core/ui/record-kind'
import type { PayMethodType } from '../pay-method'
import { PAY_METHOD_KINDS } from './pay-method-kinds'
import { addPayMethod } from './pay-method-requests'

/** `isFirst`: the family has no other one yet. */
type Props = { isFirst: boolean; onClose: () => void }

export function PayMethodForm({ isFirst, onClose }: Props) {
  const [type, setType] = useState<PayMethodType>('bank_card')
  const [name, setName] = useState('')
  const [bank, setBank] = useState('')
  const [account, setAccount] = useState('')
  const save = useMutation({
    mutationFn: addPayMethod,
    onError: (error) => void showAlert('绑定失败', messageOf(error, '请稍后重试')),
  })
  const kind = PAY_METHOD_KINDS[type]
  const isCard = type === 'bank_card'

  const handleSave = () => {
    const label = name.trim()
    const accountNo = account.trim()
    const bankName = bank.trim()
    const missing =
      (!label && '请填写账户名称') ||
      (!accountNo && kind.account.missing) ||
      (isCard && !bankName && '请填写开户行')
    if (missing) return void showAlert('提示', missing)
    const body = { type, label, accountNo, bankName: bankName || undefined, isDefault: isFirst }
    save.mutate(body, { onSuccess: onClose })
  }

  return (
    <FormSheet
      title="添加支付方式"
      isChanged={Boolean(name || bank || account)}
      submit={{
        label: '确认绑定',
        busyLabel: '绑定中…',
        busy: save.isPending,
        onPress: handleSave,
      }}
      onClose={onClose}
    >
      <KindChoice kinds={PAY_METHOD_KINDS} label="支付方式" value={type} onChange={setType} />
      <Field label="账户名称" placeholder={kind.nameExample} value={name} onChangeText={setName} />
      {isCard ? (
        <Field
          label="开户银行"
          placeholder="如 招商银行北京望京支行"
          value={bank}
          onChangeText={setBank}
        />
      ) : null}
      <Field
        label={kind.account.label}
        placeholder={kind.account.placeholder}
        inputMode={isCard ? 'numeric' : 'text'}
        value={account}
        onChangeText={setAccount}
      />
    </FormSheet>
  )
}
