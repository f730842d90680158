import type { DateInputProps } from './date-input'
import { useSubmit } from './submit'

/** The browser's own field: it is typed into part by part, and has a calendar. */
export function DateInput(props: DateInputProps) {
  const { label, value, onChangeText, error, editable = true, mode = 'date' } = props
  const submit = useSubmit()
  const edge = error
    ? 'border-danger focus:ring-danger/20'
    : 'border-edge focus:border-brand focus:ring-brand/20'
  return (
    <input
      type={mode === 'datetime' ? 'datetime-local' : mode}
      aria-label={label}
      aria-invalid={!!error}
      disabled={!editable}
      // The latest date keeps the year from taking six digits.
      max={{ date: '9999-12-31', datetime: '9999-12-31T23:59', time: undefined }[mode]}
      value={value.replace(' ', 'T')}
      onChange={(event) => onChangeText(event.target.value.replace('T', ' '))}
      onKeyDown={(event) => event.key === 'Enter' && submit?.()}
      className={`h-8 w-full min-w-0 rounded-md border px-2.5 text-caption outline-none transition-colors focus:ring-2 ${edge} ${
        editable ? 'bg-surface hover:border-brand' : 'bg-muted-soft'
      } ${editable && value ? 'text-ink' : 'text-muted'}`}
    />
  )
}
