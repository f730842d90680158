import { ChoiceField, Field, FormDialog, Line } from '@/console/kit'
import { showAlert } from '@/core/dialogs/dialog-bus'
import { useForm } from '@/core/form/use-form'
import type { AccountChange } from '../user-requests'

const DURATIONS = [
  { key: 7, label: '7天' },
  { key: 30, label: '30天' },
  { key: 'permanent', label: '永久', icon: 'ban', tone: 'danger' },
] as const

type Props = {
  who: string
  busy: boolean
  onBan: (change: AccountChange) => void
  onClose: () => void
}

export function BanDialog({ who, busy, onBan, onClose }: Props) {
  const form = useForm({ days: 7 as (typeof DURATIONS)[number]['key'], reason: '' })
  const submit = () =>
    form.submit(({ days, reason: typed }) => {
      const reason = typed.trim()
      if (!reason) return void showAlert('提示', '请填写封禁原因')
      const length = days === 'permanent' ? ({ permanent: true, confirm: true } as const) : { days }
      onBan({ action: 'ban', body: { ...length, reason } })
    })

  return (
    <FormDialog
      title="封禁账号"
      beside={<Line tone="muted">{who}</Line>}
      form={form}
      submit={{ label: '确认封禁', kind: 'destructive', busy, onPress: submit }}
      onClose={onClose}
    >
      <ChoiceField label="封禁时长" choices={DURATIONS} {...form.choice('days')} />
      <Field
        label="封禁原因"
        placeholder="请填写封禁原因（必填）"
        hint="封禁原因家属可见，原文发送"
        required
        multiline
        maxLength={200}
        {...form.text('reason')}
      />
    </FormDialog>
  )
}
