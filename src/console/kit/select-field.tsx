import { type ComponentProps, memo } from 'react'
import { Labelled, type LabelProps } from './field'
import { SelectBox } from './select'

type Props<Key extends string | number> = ComponentProps<typeof SelectBox<Key>> & LabelProps

/** One of many under its label: `{...form.choice('cityId')}`. A handful are a `ChoiceField`. */
function SelectFieldBody<Key extends string | number>(props: Props<Key>) {
  return (
    <Labelled {...props}>
      <SelectBox {...props} />
    </Labelled>
  )
}

export const SelectField = memo(SelectFieldBody) as typeof SelectFieldBody
