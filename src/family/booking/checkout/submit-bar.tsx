import { View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { fmtMoney } from '@/core/format/format'
import { Button } from '@/core/ui/button'
import { useKeyboardShown } from '@/core/ui/keyboard-shown'
import { Text } from '@/core/ui/text'
import { isMedicalOrderMissing } from './care-needs'
import type { Booking } from './use-booking'

type Props = { booking: Booking; isSubmitting: boolean; onSubmit: () => void }

/** The price and the one step on, always in sight. */
export function SubmitBar({ booking, isSubmitting, onSubmit }: Props) {
  const { quote, estimate, itemIds, minimum, needs, form } = booking
  const inset = useSafeAreaInsets().bottom
  const bottom = useKeyboardShown() ? 0 : inset
  const obstacle = booking.isUnderMinimum
    ? `满 ¥${minimum} 可下单`
    : isMedicalOrderMissing(needs, form.medicalOrder)
      ? '请补充医嘱信息'
      : undefined
  return (
    <View
      className="flex-row items-center gap-3 border-t border-line bg-surface px-4 pt-2.5"
      style={{ paddingBottom: bottom + 10 }}
    >
      <View className="min-w-0 flex-1">
        <Text numberOfLines={1} className="text-caption text-muted">
          共{itemIds.length}项服务 · {quote ? '应付' : '预估应付'}
        </Text>
        <Text aria-live="polite" className="text-title font-bold text-brand">
          ¥{fmtMoney(quote ? quote.totalAmount : estimate)}
        </Text>
      </View>
      <Button
        label={isSubmitting ? '提交中…' : (obstacle ?? '提交并预付')}
        busy={isSubmitting}
        disabled={obstacle !== undefined}
        onPress={onSubmit}
      />
    </View>
  )
}
