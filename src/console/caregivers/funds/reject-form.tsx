import { View } from 'react-native'
import { Button, Input } from '@/console/kit'
import { inDialog, useForm } from '@/core/form/use-form'

type Props = {
  /** The words for an empty reason. */
  missing: string
  disabled: boolean
  /** Tells whether the rejection was taken: a failure keeps the form and its text. */
  onReject: (reason: string) => Promise<boolean>
  onClose: () => void
}

export function RejectForm({ missing, disabled, onReject, onClose }: Props) {
  const form = useForm({ reason: '' }, ({ reason }) => (reason.trim() ? {} : { reason: missing }))
  const submit = () =>
    disabled ||
    form.submit(async ({ reason }) => (await onReject(reason.trim())) && onClose(), inDialog)
  return (
    <View className="flex-row gap-2">
      <View className="flex-1">
        <Input
          autoFocus
          label="驳回原因"
          placeholder="请填写驳回原因（必填）"
          maxLength={200}
          onSubmitEditing={submit}
          {...form.text('reason')}
        />
      </View>
      <Button label="取消" onPress={onClose} />
      <Button label="确认驳回" kind="destructive" disabled={disabled} onPress={submit} />
    </View>
  )
}
