import { type Action, FormDialog, Input, Line } from '@/console/kit'
import { showAlert } from '@/core/dialogs/dialog-bus'
import { useForm } from '@/core/form/use-form'

type Props = Pick<Action, 'busy' | 'busyLabel'> & {
  title: string
  /** Whom it concerns, where the title does not say. */
  about?: string
  placeholder: string
  /** Title and text of what is told when no reason is given. */
  missing: [title: string, text?: string]
  onReject: (reason: string) => void
  onClose: () => void
}

/** No rejection goes out without its reason. Close it only after a success: a failure keeps the text. */
export function RejectDialog(props: Props) {
  const { title, about, placeholder, missing, busy, busyLabel, onReject, onClose } = props
  const form = useForm({ reason: '' })
  const reason = form.values.reason.trim()
  const onPress = () => (reason ? onReject(reason) : showAlert(...missing))
  return (
    <FormDialog
      title={title}
      form={form}
      submit={{ label: '确认驳回', kind: 'destructive', busy, busyLabel, onPress }}
      onClose={onClose}
    >
      {about ? <Line tone="muted">{about}</Line> : null}
      <Input
        autoFocus
        multiline
        label="驳回原因"
        placeholder={placeholder}
        {...form.text('reason')}
      />
    </FormDialog>
  )
}
