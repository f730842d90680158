import { DateInput, type DateInputProps } from './date-input'
import { Labelled, type LabelProps, spokenName } from './field'

/** A day, a time or both (`mode`) under its label, as text: `{...form.text('startsOn')}`. */
export function DateField({ required, hint, label, ...input }: DateInputProps & LabelProps) {
  const frame = { label, required, hint, error: input.error }
  return (
    <Labelled {...frame}>
      <DateInput label={spokenName(frame)} {...input} />
    </Labelled>
  )
}
