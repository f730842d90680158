import { type ReactNode, useState } from 'react'
import { type TextInputProps, View } from 'react-native'
import { TextInput } from '@/core/ui/text'

type Props = Omit<TextInputProps, 'style' | 'className'> & {
  /** Says at the start of the row what belongs into it. */
  mark: ReactNode
  /** A control at its end. */
  end?: ReactNode
}

export function LoginField({ mark, end, ...input }: Props) {
  const [inFocus, setInFocus] = useState(false)
  return (
    <View
      className={`h-13 flex-row items-center rounded-2xl border bg-surface px-4 ${
        inFocus ? 'border-brand' : 'border-[#C7D6CF]'
      }`}
    >
      <View className="w-11">{mark}</View>
      <TextInput
        {...input}
        className="min-w-0 flex-1 self-stretch text-lead web:outline-none"
        onFocus={() => setInFocus(true)}
        onBlur={() => setInFocus(false)}
      />
      {end}
    </View>
  )
}
