import type { ReactNode } from 'react'
import { View } from 'react-native'
import { Text } from '@/core/ui/text'

type Props = {
  title: string
  required?: boolean
  /** Whether this is one question inside a card, not a part of the page. */
  small?: boolean
  children: ReactNode
}

export const FormGroup = ({ title, required, small, children }: Props) => (
  <View className={small ? 'gap-1' : 'gap-2'}>
    <Text
      role={small ? undefined : 'heading'}
      className={small ? 'font-semibold' : 'text-lead font-bold'}
    >
      {title}
      {required ? <Text className="font-semibold text-danger"> *</Text> : null}
    </Text>
    {children}
  </View>
)
