import { useState } from 'react'
import { refusalText } from '@/core/api/api'
import { showAlert } from '@/core/dialogs/dialog-bus'
import { Field } from '@/core/ui/field'
import { FormSheet } from '@/core/ui/form-sheet'
import { KindChoice } from '@/core/ui/record-kind'
import { useSending } from '@/core/use-sending'
import type { PayoutType } from './earnings-records'
import { bindPayoutAccount } from './earnings-requests'
import { PAYOUT_TYPES } from './payout-types'
import type { PayoutChoice } from './use-payout-accounts'

const NUMBER_EXAMPLES: Record<PayoutType, string> = {
  alipay: '支付宝账号/手机号',
  wechat: '微信号/绑定手机号',
  bank_card: '请输入卡号',
}

const EMPTY = { name: '', bank: '', number: '' }

type Props = {
  visible: boolean
  type: PayoutType
  onTypeChange: (type: PayoutType) => void
  choice: PayoutChoice
  onClose: () => void
}

/** Stays mounted while it is closed: what was typed is there again. */
export function BindSheet({ visible, type, onTypeChange, choice, onClose }: Props) {
  const [typed, setTyped] = useState(EMPTY)
  const { isSending, send } = useSending()
  const isCard = type === 'bank_card'
  const field = (name: keyof typeof EMPTY) => ({
    value: typed[name],
    onChangeText: (text: string) => setTyped((before) => ({ ...before, [name]: text })),
  })

  function bind() {
    const label = typed.name.trim()
    const accountNo = typed.number.trim()
    // A branch that was typed before the kind was changed is not this account's.
    const bankName = (isCard && typed.bank.trim()) || undefined
    const missing =
      (!label && '请填写账户名称') ||
      (!accountNo && '请填写账号/卡号') ||
      (isCard && !bankName && '请填写开户行')
    if (missing) return void showAlert('提示', missing)
    const isDefault = choice.accounts.length === 0
    void send(() =>
      bindPayoutAccount({ type, label, accountNo, bankName, isDefault }).then(
        async (id) => {
          // Before the sheet below is free again: it must not send money to the former choice.
          await choice.selectBound(id)
          setTyped(EMPTY)
          onClose()
        },
        (error) => void showAlert('绑定失败', refusalText(error, '请稍后重试')),
      ),
    )
  }

  if (!visible) return null
  return (
    <FormSheet
      title="绑定提现账户"
      isChanged={typed !== EMPTY}
      submit={{ label: '确认绑定', busyLabel: '绑定中…', busy: isSending, onPress: bind }}
      onClose={onClose}
    >
      <KindChoice kinds={PAYOUT_TYPES} label="账户类型" value={type} onChange={onTypeChange} />
      <Field
        label="账户名称"
        placeholder={isCard ? '如 工商银行储蓄卡' : '如 我的支付宝'}
        {...field('name')}
      />
      {isCard ? (
        <Field label="开户银行" placeholder="如 工商银行北京朝阳支行" {...field('bank')} />
      ) : null}
      <Field
        label={isCard ? '银行卡号' : '账号'}
        placeholder={NUMBER_EXAMPLES[type]}
        inputMode={isCard ? 'numeric' : 'text'}
        autoCapitalize="none"
        autoCorrect={false}
        {...field('number')}
      />
    </FormSheet>
  )
}
