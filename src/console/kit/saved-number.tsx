import { useState } from 'react'
import { View } from 'react-native'
import { Input, type InputProps } from './field'
import { parseNumber } from './numbers'

type Props = Pick<InputProps, 'label' | 'placeholder' | 'suffix' | 'editable'> & {
  /** What the backend holds. */
  value: number | null | undefined
  most?: number
  /** Saves the number, and tells whether that worked. */
  onSave: (value: number) => Promise<boolean>
}

/**
 * A number of 0 or more that saves itself when the field is left or Enter is pressed. Whatever is
 * not saved gives way to the stored value.
 */
export function SavedNumber({ value, most = Infinity, onSave, ...input }: Props) {
  const [typed, setTyped] = useState<{ text: string; isSent?: true }>()
  // What was sent stays in the field until the backend's value has followed it.
  const [known, setKnown] = useState(value)
  if (value !== known) {
    setKnown(value)
    if (typed?.isSent) setTyped(undefined)
  }

  async function end() {
    if (!typed || typed.isSent) return
    const number = parseNumber(typed.text) ?? Number.NaN
    if (!(number >= 0 && number <= most) || number === value) return setTyped(undefined)
    const sent = { text: String(number), isSent: true } as const
    setTyped(sent)
    if (!(await onSave(number))) setTyped((now) => (now === sent ? undefined : now))
  }

  return (
    <View className="w-24">
      <Input
        inputMode="decimal"
        autoComplete="off"
        value={typed?.text ?? String(value ?? '')}
        onChangeText={(text) => setTyped({ text })}
        onBlur={end}
        onSubmitEditing={end}
        {...input}
      />
    </View>
  )
}
