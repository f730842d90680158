import {
  ChoiceField,
  Field,
  FormGroup,
  FormRow,
  Line,
  NumberField,
  SwitchField,
} from '@/console/kit'
import { ActivityDates, HostCity } from '../activity-dates/activity-dates'
import type { ItemFormProps } from './item-form'

const SUBTYPES = [
  { key: 'community', label: '社区活动（场次制）' },
  { key: 'festival', label: '节日关怀（上门定制）' },
] as const

export function ActivityFields({ form, itemId }: ItemFormProps & { itemId: number }) {
  const isNew = itemId === 0
  // An item keeps the kind with which it was made.
  const kinds = SUBTYPES.filter(({ key }) => isNew || key === form.values.activitySubtype)
  return (
    <FormGroup title="文娱活动专项 · 子类型">
      <ChoiceField label="子类型" choices={kinds} {...form.choice('activitySubtype')} />
      {form.values.activitySubtype === 'festival' ? (
        <SwitchField
          label="影像反馈开关"
          hint="开启后服务完成的影像资料可反馈异地子女"
          {...form.choice('photoFeedback')}
        />
      ) : isNew ? (
        <>
          <HostCity {...form.choice('sessionCity')} />
          <FormRow>
            <Field label="首次场次日期" placeholder="如 2026-04-01" {...form.text('sessionDate')} />
            <Field label="场次时间" placeholder="09:00" {...form.text('sessionTime')} />
          </FormRow>
          <FormRow>
            <Field
              label="活动地点"
              placeholder="如 朝阳区XX社区活动中心"
              {...form.text('sessionLocation')}
            />
            <NumberField label="名额上限" placeholder="20" {...form.text('sessionSlots')} />
          </FormRow>
          <Line quiet>保存后自动创建活动与首个场次；后续场次在本编辑页维护</Line>
        </>
      ) : (
        <ActivityDates itemId={itemId} />
      )}
    </FormGroup>
  )
}
