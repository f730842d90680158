import type { ReactNode } from 'react'
import { View } from 'react-native'
import type { IconName } from '@/core/ui/icon/glyphs'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { Text } from '@/core/ui/text'

type Props = {
  icon: IconName
  text: string
  /** What the button says. */
  action: string
  onAction: () => void
  onClose: () => void
}

/** One line that asks for one thing and can be closed. */
export const TipBar = ({ icon, text, action, onAction, onClose }: Props) => (
  <TipBox>
    <View className="flex-row items-center pl-3">
      <Icon name={icon} tone="brand" size={16} />
      <Text numberOfLines={2} className="my-2 flex-1 pl-1.5 text-caption">
        {text}
      </Text>
      <Press onPress={onAction} className="items-end justify-center pl-2">
        <Text className="font-semibold text-brand">{action}</Text>
      </Press>
      <Press label="关闭提示" onPress={onClose} className="w-11 items-center justify-center">
        <Icon name="xmark" tone="muted" size={14} />
      </Press>
    </View>
  </TipBox>
)

export const TipBox = ({ children }: { children: ReactNode }) => (
  <View className="mx-4 mt-3 rounded-2xl border border-edge bg-brand-soft">{children}</View>
)
