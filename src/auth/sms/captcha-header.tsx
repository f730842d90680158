import type { ReactNode } from 'react'
import { View } from 'react-native'
import { Text } from '@/core/ui/text'

export function CaptchaHeader(props: { title: string; hint: string; right: ReactNode }) {
  return (
    <View className="mb-3 flex-row items-center">
      <View className="flex-1">
        <Text className="text-muted">{props.title}</Text>
        <Text role="heading" className="text-lead font-bold">
          {props.hint}
        </Text>
      </View>
      {props.right}
    </View>
  )
}
