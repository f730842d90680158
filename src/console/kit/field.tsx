import { type ReactNode, useState } from 'react'
import { type TextInputProps, View } from 'react-native'
import type { IconName } from '@/core/ui/icon/glyphs'
import { Icon } from '@/core/ui/icon/icon'
import { Text, TextInput } from '@/core/ui/text'
import { useSubmit } from './submit'

/** The box of a text input, as classes. `Input` wears it: take that wherever it will do. @public */
export const INPUT_STYLE = 'min-h-8 flex-row gap-2 rounded-md border px-2.5 web:transition-colors'

export type InputProps = Omit<TextInputProps, 'value' | 'onChangeText' | 'style' | 'className'> & {
  /** Its name for screen readers; `Field` also shows it. */
  label: string
  value: string
  onChangeText: (text: string) => void
  error?: string
  icon?: IconName
  /** A unit, or a small button that belongs to the field. */
  suffix?: ReactNode
  /** It takes the focus each time this rises. `useForm` counts it. */
  focusCount?: number
  /** 40 px high, as on a login. */
  large?: boolean
}

/** The bare box, 32 px high. Enter in it submits the form that it stands in. */
export function Input({
  label,
  error,
  icon,
  suffix,
  focusCount = 0,
  multiline = false,
  editable = true,
  autoFocus,
  large = false,
  ...input
}: InputProps) {
  const submit = useSubmit()
  const [countAtMount] = useState(focusCount)
  const edge = error
    ? 'border-danger web:focus-within:ring-danger/20'
    : 'border-edge web:focus-within:border-brand web:focus-within:ring-brand/20'
  const ground = editable ? 'bg-surface hover:border-brand' : 'bg-muted-soft'
  return (
    <View
      className={`${INPUT_STYLE} ${large ? 'h-10' : ''} ${edge} ${ground} web:focus-within:ring-2 ${
        multiline ? 'items-start' : 'items-center'
      }`}
    >
      {icon ? <Icon name={icon} tone="muted" size={13} /> : null}
      <TextInput
        key={focusCount}
        autoFocus={autoFocus || focusCount > countAtMount}
        aria-label={label}
        aria-invalid={!!error}
        multiline={multiline}
        editable={editable}
        textAlignVertical={multiline ? 'top' : undefined}
        onSubmitEditing={multiline ? undefined : submit}
        // The focus stays for the next search or the correction.
        blurOnSubmit={false}
        className={`min-w-0 flex-1 self-stretch py-[5px] text-caption web:outline-none ${
          multiline ? 'min-h-20 web:resize-none' : ''
        } ${editable ? '' : 'text-muted'}`}
        {...input}
      />
      {typeof suffix === 'string' ? (
        <Text className="text-caption text-muted">{suffix}</Text>
      ) : (
        suffix
      )}
    </View>
  )
}

type FieldProps = InputProps & { required?: boolean; hint?: string }

/** An input under its label. An error takes the place of the hint. */
export function Field({ required = false, hint, label, ...input }: FieldProps) {
  return (
    <View className="gap-1.5">
      <Text aria-hidden className="text-caption font-medium">
        {label}
        {required ? <Text className="text-caption text-danger"> *</Text> : null}
      </Text>
      <Input label={required ? `${label}，必填` : label} accessibilityHint={hint} {...input} />
      {input.error || hint ? (
        <Text
          role={input.error ? 'alert' : undefined}
          className={`text-small ${input.error ? 'text-danger' : 'text-muted'}`}
        >
          {input.error || hint}
        </Text>
      ) : null}
    </View>
  )
}

/** An amount in yuan. It stays text until it is saved: `parseNumber` reads it. */
export const MoneyField = (props: FieldProps) => (
  <Field inputMode="decimal" suffix="元" {...props} />
)
