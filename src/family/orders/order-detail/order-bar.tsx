import { View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { useSafeRouter } from '@/core/router/safe-router'
import { safeToast } from '@/core/toast/toast'
import { Press } from '@/core/ui/press'
import { Text } from '@/core/ui/text'
import type { OrderActions } from '../order-actions/use-order-actions'
import { reviewRoute } from './card-texts'
import { buttonsOf, type OrderButton, type OrderStep, payAmount } from './order-buttons'
import type { ShownOrder } from './use-order-detail'

type Props = { shown: ShownOrder } & Pick<OrderActions, 'begin' | 'isSending'>

/** Always in sight: what the family can do next. */
export function OrderBar({ shown, begin, isSending }: Props) {
  const steps: Record<OrderStep, () => void> = { ...useWays(shown), ...begin }
  const { bottom } = useSafeAreaInsets()
  return (
    <View
      className="flex-row gap-2 border-t border-line bg-surface px-4 pt-2.5"
      style={{ paddingBottom: bottom + 10 }}
    >
      {buttonsOf(shown.order, shown.review !== null).map(({ step, ...button }) => (
        <BarButton
          key={button.label}
          {...button}
          // This one sends at once, without a form that could show it.
          onPress={step === 'refundUndone' && isSending ? undefined : step && steps[step]}
        />
      ))}
    </View>
  )
}

/** The steps that lead to other screens. */
function useWays({ order }: ShownOrder) {
  const router = useSafeRouter()
  return {
    pay: () => router.push('/family/order-pay', { id: order.id, amount: payAmount(order) }),
    contact() {
      if (order.caregiver) return router.push('/family/order-chat', { id: order.id })
      safeToast(
        'info',
        '平台正在为您匹配护理员',
        '匹配成功后可与护理员在线沟通；如需帮助请使用页面顶部投诉/客服入口',
      )
    },
    review: () => router.push('/review-edit', reviewRoute(order)),
    rebook() {
      const ids = (order.items_snapshot ?? []).flatMap(({ id }) => (id > 0 ? id : []))
      router.push('/family/booking', ids.length > 0 ? { itemIds: ids.join(',') } : {})
    },
  }
}

const KINDS = {
  primary: { box: 'border-brand bg-brand', text: 'text-surface' },
  soft: { box: 'border-brand bg-surface', text: 'text-brand' },
  quiet: { box: 'border-[#C7D6CF] bg-surface', text: 'text-ink' },
  amber: { box: 'border-warning bg-warning', text: 'text-surface' },
  danger: { box: 'border-danger bg-surface', text: 'text-danger' },
  dangerFull: { box: 'border-danger bg-danger', text: 'text-surface' },
}

type BarButtonProps = Omit<OrderButton, 'step'> & { onPress?: () => void }

function BarButton({ label, kind, onPress }: BarButtonProps) {
  const { box, text } = KINDS[kind]
  return (
    <Press
      label={label}
      disabled={!onPress}
      onPress={onPress}
      className={`h-12 flex-1 items-center justify-center rounded-full border px-1 ${box} ${
        onPress ? '' : 'opacity-60'
      }`}
    >
      <Text numberOfLines={1} className={`font-semibold ${text}`}>
        {label}
      </Text>
    </Press>
  )
}
