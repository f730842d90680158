import type { ReactNode } from 'react'
import { View } from 'react-native'

// Browsers bring a focused field into view by themselves.
export function KeyboardAvoid({ children }: { children: ReactNode }) {
  return <View style={{ flex: 1 }}>{children}</View>
}

export { KeyboardScroll as AvoidingScroll } from './keyboard-scroll'
