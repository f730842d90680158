import { useState } from 'react'
import { Alert } from '@/core/dialogs/dialog-bus'
import { fmtMoney } from '@/core/format/format'
import { FormSheet } from '@/core/ui/form-sheet'
import { Text } from '@/core/ui/text'
import { TextArea } from '@/core/ui/text-area'
import { askForRefund } from './action-requests'
import type { SheetProps } from './use-order-actions'

export function RefundSheet({ order, isSending, ask, onClose }: SheetProps) {
  const [reason, setReason] = useState('')

  function submit() {
    if (!reason.trim()) return Alert.alert('提示', '请填写退款原因')
    ask(() => askForRefund(order.id, reason.trim()), {
      done: ['已提交', '退款申请已提交，总部将在 1-3 个工作日内审核'],
    })
  }

  return (
    <FormSheet
      title="申请退款"
      isChanged={reason !== ''}
      submit={{ label: '提交申请', kind: 'destructive', busy: isSending, onPress: submit }}
      onClose={onClose}
    >
      <Text>退款金额 ¥{fmtMoney(order.total_amount)}，提交后由总部审核，审核通过原路退回</Text>
      <TextArea
        label="退款原因"
        lines={4}
        placeholder="请填写退款原因（必填）"
        value={reason}
        onChangeText={setReason}
      />
    </FormSheet>
  )
}
