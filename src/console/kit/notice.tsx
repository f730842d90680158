import type { ReactNode } from 'react'
import { View } from 'react-native'
import type { IconName } from '@/core/ui/icon/glyphs'
import { Icon } from '@/core/ui/icon/icon'
import { Text } from '@/core/ui/text'
import { type Action, Buttons, type Maybe } from './button'

const LOOKS = {
  info: { box: 'bg-info-soft', text: 'text-info', icon: 'circle-info' },
  success: { box: 'bg-success-soft', text: 'text-success', icon: 'circle-check' },
  warning: { box: 'bg-warning-soft', text: 'text-warning', icon: 'circle-exclamation' },
  danger: { box: 'bg-danger-soft', text: 'text-danger', icon: 'triangle-exclamation' },
  muted: { box: 'bg-muted-soft', text: 'text-muted', icon: 'circle-info' },
} as const

type Props = {
  tone?: keyof typeof LOOKS
  icon?: IconName
  action?: Maybe<Action>
  /** The text, which may have several lines. */
  children: ReactNode
}

/** A tinted line that says how things stand, with at most one thing to do about it. */
export function Notice({ tone = 'info', icon, action, children }: Props) {
  const look = LOOKS[tone]
  return (
    <View
      role={tone === 'danger' ? 'alert' : undefined}
      className={`flex-row items-center gap-2 rounded-md px-3 py-1 ${look.box}`}
    >
      <View className="flex-1 flex-row gap-2 py-1">
        <View className="h-5 justify-center">
          <Icon name={icon ?? look.icon} tone={tone} size={14} />
        </View>
        <Text selectable className={`flex-1 text-caption ${look.text}`}>
          {children}
        </Text>
      </View>
      <Buttons actions={[action]} />
    </View>
  )
}
