import { useIsFocused } from 'expo-router'
import { type ReactNode, useState } from 'react'
import { Pressable, useWindowDimensions, View } from 'react-native'
import { Overlay } from '@/core/overlay/overlay-host'
import { Text } from '@/core/ui/text'
import { shadows } from '@/core/ui/theme'
import { Control } from './control'

/** A place in the window. */
export type Point = { x: number; y: number }

const MARGIN = 8

type Props = {
  label: string
  /** Where its upper left corner would like to be: it stays inside the window. */
  at: Point
  width: number
  onClose: () => void
  children: ReactNode
}

/** A small card beside what opened it. A click elsewhere and Escape close it. */
export function Popover({ label, at, width, onClose, children }: Props) {
  const window = useWindowDimensions()
  const [height, setHeight] = useState(0)
  const inside = (wish: number, room: number) => Math.max(MARGIN, Math.min(wish, room - MARGIN))
  return (
    <Overlay layer="sheet" label={label} hidden={!useIsFocused()} onClose={onClose}>
      <Pressable
        accessible={false}
        tabIndex={-1}
        onPress={onClose}
        className="absolute inset-0 web:cursor-default"
      />
      <View
        onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
        className="absolute rounded-lg border border-line bg-surface p-1"
        style={{
          width,
          left: inside(at.x, window.width - width),
          top: inside(at.y, window.height - height),
          boxShadow: shadows.floating,
        }}
      >
        {children}
      </View>
    </Overlay>
  )
}

export function PopoverEntry({ label, onPress }: { label: string; onPress: () => void }) {
  return (
    <Control onPress={onPress} className="h-8 justify-center rounded-md px-2 hover:bg-ink/10">
      <Text className="text-caption">{label}</Text>
    </Control>
  )
}
