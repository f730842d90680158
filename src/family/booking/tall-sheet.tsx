import type { ReactNode } from 'react'
import { useWindowDimensions, View } from 'react-native'
import { AvoidingScroll } from '@/core/ui/keyboard-avoid'
import { Sheet } from '@/core/ui/sheet'

type Props = {
  title: string
  onClose: () => void
  /** What stays below what scrolls. */
  footer: ReactNode
  children: ReactNode
}

/** A sheet of up to three quarters of the screen, whose button is always in sight. */
export const TallSheet = ({ title, onClose, ...frame }: Props) => (
  <Sheet visible title={title} onClose={onClose}>
    <Frame {...frame} />
  </Sheet>
)

const TITLE_BAR = 60

function Frame({ footer, children }: Pick<Props, 'footer' | 'children'>) {
  const { height } = useWindowDimensions()
  return (
    <View className="shrink" style={{ maxHeight: height * 0.75 - TITLE_BAR }}>
      <AvoidingScroll className="shrink grow-0" contentContainerClassName="gap-4 px-5 pb-4">
        {children}
      </AvoidingScroll>
      <View className="gap-2 border-t border-line px-5 pt-3">{footer}</View>
    </View>
  )
}
Frame.screenRole = 'list' as const
