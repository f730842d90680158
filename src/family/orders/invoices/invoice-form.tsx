import { type Form, type FormErrors, inDialog } from '@/core/form/use-form'
import { Field } from '@/core/ui/field'
import { FormSheet } from '@/core/ui/form-sheet'
import { KindChoice } from '@/core/ui/record-kind'
import type { InvoiceHeaderBody } from '@/domain/orders/invoice-header'
import { INVOICE_KINDS } from './invoice-kinds'

export const NEW_HEADER: InvoiceHeaderBody = { type: 'personal', title: '', taxNo: '' }

export const headerErrors = ({
  type,
  title,
  taxNo,
}: InvoiceHeaderBody): FormErrors<InvoiceHeaderBody> => ({
  title: title.trim() ? undefined : '请填写发票抬头',
  taxNo: type === 'company' && !taxNo.trim() ? '企业抬头请填写税号' : undefined,
})

type Props = {
  /** The form, which the screen holds: what was typed stays while the sheet is closed. */
  form: Form<InvoiceHeaderBody>
  isSaving: boolean
  onSave: (header: InvoiceHeaderBody) => void
  onClose: () => void
}

export function InvoiceForm({ form, isSaving, onSave, onClose }: Props) {
  const isCompany = form.values.type === 'company'
  return (
    <FormSheet
      title="新增发票抬头"
      hasWork={false}
      submit={{
        label: '保存抬头',
        busyLabel: '保存中…',
        busy: isSaving,
        onPress: () => form.submit(onSave, inDialog),
      }}
      onClose={onClose}
    >
      <KindChoice kinds={INVOICE_KINDS} label="抬头类型" {...form.choice('type')} />
      <Field
        label="发票抬头"
        placeholder={isCompany ? '企业名称（与营业执照一致）' : '个人姓名'}
        {...form.text('title')}
      />
      {isCompany ? (
        <Field
          label="税号"
          placeholder="统一社会信用代码 / 税号"
          autoCapitalize="characters"
          {...form.text('taxNo')}
        />
      ) : null}
    </FormSheet>
  )
}
