import { type ReactNode, useState } from 'react'
import { useWindowDimensions, View } from 'react-native'
import { Backdrop } from '@/core/overlay/backdrop'
import { Overlay } from '@/core/overlay/overlay-host'
import { Icon } from '@/core/ui/icon/icon'
import { Text } from '@/core/ui/text'
import { shadows } from '@/core/ui/theme'
import type { Action } from './button'
import { Control } from './control'
import { useIsSeen } from './seen'

/** A place in the window. */
export type Point = { x: number; y: number }

const MARGIN = 8

type Props = {
  label: string
  /** Where the card's upper left corner would like to be: it stays inside the window. */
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
    <Overlay layer="sheet" label={label} hidden={!useIsSeen()} onClose={onClose}>
      <Backdrop onPress={onClose} className="absolute inset-0 web:cursor-default" />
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

export function PopoverEntry({ label, icon, kind, onPress }: Action) {
  const isDanger = kind === 'danger'
  return (
    <Control
      label={label}
      onPress={onPress}
      className="h-8 flex-row items-center gap-2 rounded-md px-2 hover:bg-ink/10"
    >
      {icon ? (
        <View className="w-4 items-center">
          <Icon name={icon} tone={isDanger ? 'danger' : 'muted'} size={13} />
        </View>
      ) : null}
      <Text className={`text-caption ${isDanger ? 'text-danger' : ''}`}>{label}</Text>
    </Control>
  )
}
