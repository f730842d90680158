import type { ReactNode } from 'react'
import { View } from 'react-native'
import { Card } from './card'
import { Press } from './press'
import { Chevron } from './row'
import { SmartImage } from './smart-image'
import { Text } from './text'

export function ProfileGroup({ children }: { children?: ReactNode }) {
  return (
    <View className="mx-4 mb-3">
      <Card flush>{children}</Card>
    </View>
  )
}

type Props = {
  label: string
  value?: string | number | null | false
  placeholder?: string
  onPress?: () => void
  avatarUri?: string | null
}

export function ProfileRow({ label, value, placeholder = '未填写', onPress, avatarUri }: Props) {
  const text = value ? String(value).trim() : ''
  const shown = text || placeholder
  const content = (
    <>
      <Text>{label}</Text>
      <View className="min-w-0 flex-1 flex-row items-center justify-end gap-3">
        {avatarUri ? (
          <SmartImage uri={avatarUri} className="h-18 w-18 overflow-hidden rounded-2xl" />
        ) : null}
        {shown ? (
          <Text numberOfLines={1} className={`shrink ${text ? 'text-ink' : 'text-muted'}`}>
            {shown}
          </Text>
        ) : null}
        <Chevron />
      </View>
    </>
  )
  const box = `flex-row items-center gap-4 px-4 ${avatarUri ? 'min-h-24' : 'min-h-12'}`
  if (!onPress) return <View className={box}>{content}</View>
  return (
    <Press
      label={shown ? `${label}，${shown}` : label}
      onPress={onPress}
      // The reach does not grow upwards, where it would take taps meant for the row above.
      reach={{ top: 0, bottom: 4, left: 4, right: 4 }}
      className={`${box} active:bg-brand-soft`}
    >
      {content}
    </Press>
  )
}
