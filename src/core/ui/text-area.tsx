import { useState } from 'react'
import { type TextInputProps, View } from 'react-native'
import { Text, TextInput } from './text'

type Props = Pick<TextInputProps, 'placeholder' | 'maxLength'> & {
  /** Names the field for screen readers: what stands above it says it to all others. */
  label: string
  value: string
  onChangeText: (text: string) => void
  lines?: number
  /** How much has been written of what may be. */
  counter?: string
}

/** A text of several lines whose heading, if any, is the caller's. */
export function TextArea({ label, lines = 3, counter, ...input }: Props) {
  const [inFocus, setInFocus] = useState(false)
  return (
    <View className="gap-1">
      <TextInput
        {...input}
        aria-label={label}
        multiline
        textAlignVertical="top"
        onFocus={() => setInFocus(true)}
        onBlur={() => setInFocus(false)}
        className={`rounded-xl border bg-surface px-3 py-2.5 web:resize-none web:outline-none ${
          inFocus ? 'border-brand' : 'border-edge'
        }`}
        style={{ minHeight: lines * 22 + 22 }}
      />
      {counter ? <Text className="text-right text-caption text-muted">{counter}</Text> : null}
    </View>
  )
}
