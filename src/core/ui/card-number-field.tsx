import { type ComponentProps, useState } from 'react'
import { cardDoubt } from '../format/bank-card'
import { Field } from './field'

/** A bank card's number. What looks mistyped is told as soon as the field is left. */
export function CardNumberField(props: ComponentProps<typeof Field>) {
  const [isTyping, setTyping] = useState(true)
  return (
    <Field
      inputMode="numeric"
      {...props}
      error={isTyping ? undefined : cardDoubt(props.value)}
      onFocus={() => setTyping(true)}
      onBlur={() => setTyping(false)}
    />
  )
}
