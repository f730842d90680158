import { useForm } from '@/core/form/use-form'
import type { Action } from './button'
import { FormDialog } from './dialog'
import { Input } from './field'
import { Line } from './line'

type Props = {
  title: string
  question: string
  submit: Omit<Action, 'onPress'>
  cancelLabel?: string
  /** Gets the text as it was typed. Close the dialog only after a success: a failure keeps it. */
  onSubmit: (reason: string) => void
  onClose: () => void
}

/** Asks why, before something is cancelled or refused. */
export function ReasonDialog({ question, submit, onSubmit, ...dialog }: Props) {
  const form = useForm({ reason: '' })
  const onPress = () => form.submit(({ reason }) => onSubmit(reason))
  return (
    <FormDialog {...dialog} form={form} submit={{ ...submit, onPress }}>
      <Line>{question}</Line>
      <Input autoFocus label="原因" placeholder="请输入" {...form.text('reason')} />
    </FormDialog>
  )
}
