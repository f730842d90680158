import { type ReactNode, useState } from 'react'
import { View } from 'react-native'
import { bareMobile, codeDigits } from '@/core/format/phone-number'
import { Icon } from '@/core/ui/icon/icon'
import { Text, type TextBoxProps, TextInput } from '@/core/ui/text'

type Props = Omit<TextBoxProps, 'style' | 'className'> & {
  /** Says at the start of the row what belongs into it. */
  mark: ReactNode
  /** A control at the end of the row. */
  end?: ReactNode
}

export function LoginField({ mark, end, ...input }: Props) {
  const [inFocus, setInFocus] = useState(false)
  return (
    <View
      className={`h-13 flex-row items-center rounded-2xl border bg-surface px-4 ${
        inFocus ? 'border-brand' : 'border-edge'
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

type FieldProps = Omit<Props, 'mark' | 'onChangeText'> & { onChangeText: (text: string) => void }

export const PhoneField = ({ onChangeText, ...props }: FieldProps) => (
  <LoginField
    mark={<Text className="text-lead font-semibold">+86</Text>}
    aria-label="手机号"
    placeholder="请输入手机号"
    keyboardType="phone-pad"
    autoComplete="tel-national"
    // No `maxLength`: the system would cut a pasted number before its blanks are gone.
    onChangeText={(text) => onChangeText(bareMobile(text))}
    {...props}
  />
)

export const CodeField = ({ onChangeText, ...props }: FieldProps) => (
  <LoginField
    mark={<Icon name="key" tone="muted" size={18} />}
    aria-label="请输入6位验证码"
    placeholder="请输入验证码"
    onChangeText={(text) => onChangeText(codeDigits(text))}
    keyboardType="number-pad"
    autoComplete="off"
    textContentType="none"
    {...props}
  />
)
