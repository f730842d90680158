import { ActivityIndicator } from 'react-native'
import { type ColorToken, colors } from './theme'

export function Spinner({ tone = 'brand', size = 20 }: { tone?: ColorToken; size?: number }) {
  return <ActivityIndicator aria-label="请稍候" color={colors[tone]} size={size} />
}
