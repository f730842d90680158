import { ActivityIndicator } from 'react-native'
import { type ColorToken, colors } from './theme'

export function Spinner({ tone = 'brand', size = 20 }: { tone?: ColorToken; size?: number }) {
  return <ActivityIndicator color={colors[tone]} size={size} />
}
