import { View } from 'react-native'
import { safeNumber } from '@/core/format/safe'

/**
 * Shows how much of a plan is done. `rate` is in percent: more than was planned fills the bar, and
 * no more.
 */
export function PlanProgress({ rate }: { rate: number }) {
  const filled = Math.min(100, safeNumber(rate))
  return (
    <View
      accessible
      role="progressbar"
      aria-label="执行进度"
      aria-valuemin={0}
      aria-valuemax={100}
      aria-valuenow={Math.round(filled)}
      className="h-2 overflow-hidden rounded-full bg-line"
    >
      <View className="h-full rounded-full bg-brand" style={{ width: `${filled}%` }} />
    </View>
  )
}
