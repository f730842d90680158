import { ChoiceField, dotted, Field, FormDialog, Line, Notice } from '@/console/kit'
import { inDialog, useForm } from '@/core/form/use-form'
import { BAN_TAKES_BACK, useAccountAction } from '../account/use-account-action'
import {
  ACTION_FORMS,
  actionErrors,
  BAN_CHOICES,
  EMPTY_FORM,
  type FormKind,
  questionOf,
  requestOf,
} from './action-forms'

type Props = { kind: FormKind; id: number; name?: string; onClose: () => void }

export function ActionDialog({ kind, id, name, onClose }: Props) {
  const { title, delta, reason } = ACTION_FORMS[kind]
  const [reasonLabel, isRequired] = reason
  const form = useForm(EMPTY_FORM, (values) => actionErrors(kind, values))
  const action = useAccountAction(onClose)
  const submit = () =>
    form.submit((values) => {
      const request = requestOf(kind, values)
      void action.run({ id, request, question: questionOf(request) })
    }, inDialog)

  return (
    <FormDialog
      title={title}
      beside={<Line tone="muted">{dotted(name, `ID ${id}`)}</Line>}
      form={form}
      submit={{
        label: '确认执行',
        kind: kind === 'ban' ? 'destructive' : 'primary',
        busy: action.isBusy,
        onPress: submit,
      }}
      onClose={onClose}
    >
      {kind === 'balance' && (
        <Notice tone="danger">高危操作：调整后将不可撤销，并强制留痕与二次校验。</Notice>
      )}
      {kind === 'ban' && (
        <>
          <Notice>{BAN_TAKES_BACK}</Notice>
          <ChoiceField label="封禁时长" choices={BAN_CHOICES} {...form.choice('days')} />
        </>
      )}
      {/* No `NumberField`: a decimal keypad has no minus. */}
      {delta && (
        <Field
          label={delta[0]}
          placeholder={delta[1]}
          required
          autoFocus
          autoComplete="off"
          {...form.text('delta')}
        />
      )}
      <Field
        label={reasonLabel}
        placeholder={`请填写${reasonLabel}（${isRequired ? '必填' : '选填'}）`}
        required={isRequired}
        multiline
        maxLength={200}
        {...form.text('reason')}
      />
    </FormDialog>
  )
}
