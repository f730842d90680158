import { ChoiceField, Field, FormDialog, FormRow, NumberField, useEditedRow } from '@/console/kit'
import { showAlert } from '@/core/dialogs/dialog-bus'
import { useForm } from '@/core/form/use-form'
import { useAction } from '@/core/query/use-action'
import { couponTemplates, saveCoupon } from './coupon-requests'
import {
  type CouponForm,
  couponBody,
  couponErrors,
  ERROR_HINTS,
  formOfCoupon,
  SCOPES,
} from './coupon-rules'

export function CouponDialog({ id, onClose }: { id?: number; onClose: () => void }) {
  const stored = useEditedRow(couponTemplates, id)
  const form = useForm(formOfCoupon(stored.data), couponErrors)
  const save = useAction(
    (values: CouponForm) => saveCoupon(id, couponBody(values), values.version),
    {
      done: id
        ? { title: '已保存', text: '优惠券已更新' }
        : { title: '已创建', text: '优惠券已上架，家属端「可领取」列表将展示' },
      failed: { title: '保存失败', otherwise: '保存失败' },
      onDone: onClose,
    },
  )
  const onPress = () =>
    form.submit(save.run, (error, name) => void showAlert(error, ERROR_HINTS[name]))

  return (
    <FormDialog
      title={id ? '编辑优惠券' : '新建优惠券'}
      form={form}
      query={stored}
      submit={{ label: '保存', busyLabel: '保存中…', busy: save.isBusy, onPress }}
      onClose={onClose}
    >
      <Field label="券名称" placeholder="例如：满100减20" {...form.text('title')} />
      <FormRow>
        <NumberField label="面额（元）" placeholder="20" {...form.text('amount')} />
        <NumberField
          label="满减门槛（元，0=无门槛）"
          placeholder="100"
          {...form.text('minAmount')}
        />
      </FormRow>
      <ChoiceField label="适用范围" choices={SCOPES} {...form.choice('scope')} />
      <FormRow>
        <NumberField
          label="发行总量（0=不限）"
          placeholder="0"
          inputMode="numeric"
          {...form.text('totalQty')}
        />
        <NumberField
          label="每人限领"
          placeholder="1"
          inputMode="numeric"
          {...form.text('perUserLimit')}
        />
        <NumberField
          label="有效天数（空=长期）"
          placeholder="30"
          inputMode="numeric"
          {...form.text('validDays')}
        />
      </FormRow>
    </FormDialog>
  )
}
