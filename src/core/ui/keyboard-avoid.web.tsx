import { View } from 'react-native'
import type { KeyboardAvoidProps } from './keyboard-avoid'

// Browsers bring a focused field into view by themselves.
export function KeyboardAvoid({ children }: KeyboardAvoidProps) {
  return <View style={{ flex: 1 }}>{children}</View>
}

export { KeyboardScroll as AvoidingScroll } from './keyboard-scroll'
