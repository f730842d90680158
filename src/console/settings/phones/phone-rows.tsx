import type { ComponentProps } from 'react'
import { FormRow, Input, RowsField } from '@/console/kit'
import type { Phone } from './phone-types'

type Props = Omit<ComponentProps<typeof RowsField<Phone>>, 'label' | 'children'> & {
  placeholders: Phone
  labelLength?: number
}

/** The rows of one list, each a number and its remark. */
export function PhoneRows({ placeholders, labelLength, ...rows }: Props) {
  return (
    <RowsField label="客服电话" caption="号码与备注" {...rows}>
      {(row, change, at) => (
        <FormRow>
          <Input
            label={`电话号码 ${at + 1}`}
            placeholder={placeholders.phone}
            autoComplete="off"
            editable={!rows.disabled}
            value={row.phone}
            onChangeText={(phone) => change({ ...row, phone })}
          />
          <Input
            label={`备注 ${at + 1}`}
            placeholder={placeholders.label}
            maxLength={labelLength}
            editable={!rows.disabled}
            value={row.label}
            onChangeText={(label) => change({ ...row, label })}
          />
        </FormRow>
      )}
    </RowsField>
  )
}
