import { showAlert } from '@/core/dialogs/dialog-bus'
import { Field } from '@/core/ui/field'
import { FormSheet } from '@/core/ui/form-sheet'
import { KindChoice } from '@/core/ui/record-kind'
import type { InvoiceHeaderBody } from '../invoice-header'
import { INVOICE_KINDS } from './invoice-kinds'

type Props = {
  /** As typed. The screen keeps it, also while the form is closed. */
  draft: InvoiceHeaderBody
  saving: boolean
  onChange: (draft: InvoiceHeaderBody) => void
  onSave: (body: InvoiceHeaderBody) => void
  onClose: () => void
}

export function InvoiceForm({ draft, saving, onChange, onSave, onClose }: Props) {
  const isCompany = draft.type === 'company'

  const handleSave = () => {
    const title = draft.title.trim()
    const taxNo = draft.taxNo.trim()
    if (!title) return void showAlert('提示', '请填写发票抬头')
    if (isCompany && !taxNo) return void showAlert('提示', '企业抬头请填写税号')
    onSave({ title, taxNo, type: draft.type })
  }

  return (
    <FormSheet
      title="新增发票抬头"
      isChanged={false}
      submit={{ label: '保存抬头', busyLabel: '保存中…', busy: saving, onPress: handleSave }}
      onClose={onClose}
    >
      <KindChoice
        kinds={INVOICE_KINDS}
        label="抬头类型"
        value={draft.type}
        onChange={(type) => onChange({ ...draft, type })}
      />
      <Field
        label="发票抬头"
        placeholder={isCompany ? '企业名称（与营业执照一致）' : '个人姓名'}
        value={draft.title}
        onChangeText={(title) => onChange({ ...draft, title })}
      />
      {isCompany ? (
        <Field
          label="税号"
          placeholder="统一社会信用代码 / 税号"
          autoCapitalize="characters"
          value={draft.taxNo}
          onChangeText={(taxNo) => onChange({ ...draft, taxNo })}
        />
      ) : null}
    </FormSheet>
  )
}
