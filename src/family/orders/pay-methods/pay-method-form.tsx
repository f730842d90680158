import { useMutation } from '@tanstack/react-query'
import { useState } from 'react'
import { messageOf } from '@/core/api/api'
import { showAlert } from '@/core/dialogs/dialog-bus'
import { Field } from '@/core/ui/field'
import { EditorSheet } from '@/family/account/editor-sheet'
import type { PayMethodType } from '../pay-method'
import { KindChoice } from '../record-kind'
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
    <EditorSheet
      title="添加支付方式"
      saveLabel={save.isPending ? '绑定中…' : '确认绑定'}
      isChanged={Boolean(name || bank || account)}
      saving={save.isPending}
      onSave={handleSave}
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
    </EditorSheet>
  )
}
