import { showAlert } from '@/core/dialogs/dialog-bus'
import { useForm } from '@/core/form/use-form'
import type { Action } from './button'
import { FormDialog } from './dialog'
import { Input, type InputProps } from './field'
import { Line } from './line'

type Shared = {
  title: string
  question?: string
  /** A quieter line that says whom it concerns, or who will read the reason. */
  about?: string
  /** The alert when a required reason is missing; without these words the button is off. */
  missing?: [title: string, text?: string]
  onClose: () => void
}

type Props = Shared & {
  submit: Omit<Action, 'onPress'>
  cancelLabel?: string
  required?: boolean
  input?: Partial<Pick<InputProps, 'label' | 'placeholder' | 'multiline' | 'maxLength'>>
  /** Gets the text as it was typed. Close the dialog only after a success: a failure keeps it. */
  onSubmit: (reason: string) => void
}

/** Asks why, before something is cancelled or refused. */
export function ReasonDialog(props: Props) {
  const { question, about, required, missing, input, submit, onSubmit, ...dialog } = props
  const form = useForm({ reason: '' })
  const isLacking = (reason: string) => required && !reason.trim()
  const disabled = submit.disabled || (!missing && isLacking(form.values.reason))
  const onPress = () =>
    form.submit(({ reason }) => {
      if (!isLacking(reason)) onSubmit(reason)
      else if (missing) void showAlert(...missing)
    })
  return (
    <FormDialog {...dialog} form={form} submit={{ ...submit, disabled, onPress }}>
      {question ? <Line>{question}</Line> : null}
      {about ? <Line tone="muted">{about}</Line> : null}
      <Input autoFocus label="原因" placeholder="请输入" {...input} {...form.text('reason')} />
    </FormDialog>
  )
}

type RejectProps = Shared &
  Pick<Action, 'busy' | 'busyLabel'> & {
    placeholder: string
    maxLength?: number
    /** Gets the reason trimmed, and never an empty one. */
    onReject: (reason: string) => void
  }

/** The `ReasonDialog` of a review: no rejection goes out without its reason. */
export function RejectDialog(props: RejectProps) {
  const { placeholder, maxLength, busy, busyLabel, onReject, ...dialog } = props
  return (
    <ReasonDialog
      {...dialog}
      required
      input={{ label: '驳回原因', multiline: true, placeholder, maxLength }}
      submit={{ label: '确认驳回', kind: 'destructive', busy, busyLabel }}
      onSubmit={(reason) => onReject(reason.trim())}
    />
  )
}
