import { ApiError, failureText } from '@/core/api/api'
import { write } from '@/core/api/request'
import { Alert } from '@/core/dialogs/dialog-bus'
import { entryIn } from '@/core/format/safe'
import type { SafeRouter } from '@/core/router/safe-router'
import type { ServiceOrder } from '@/domain/orders/service-order'
import type { Problem } from './problem'

/** Places an order. It is sent once: the family decides whether to try again. */
export const placeOrder = (address: string, body: object) =>
  write<ServiceOrder>(address, { body, noRetry: true, needs: 'id' })

/** Says what is missing and leads there: to another screen, or by `onRead` to a place on this one. */
export function explainProblem(
  { title, message, remedy }: Problem,
  router: SafeRouter,
  onRead?: () => void,
) {
  Alert.alert(
    title,
    message,
    remedy
      ? [
          { text: remedy.text, onPress: () => router.push(remedy.path) },
          { text: '取消', style: 'cancel' },
        ]
      : [{ text: 'OK', onPress: onRead }],
  )
}

/** Says why there is no order. */
export function explainFailure(error: unknown, onPriceChanged?: () => void) {
  const code = error instanceof ApiError ? error.data?.code : undefined
  const changed = { PRICE_CHANGED: '价格已更新', AGREEMENT_CHANGED: '协议已更新' }
  Alert.alert(entryIn(changed, code) ?? '下单失败', failureText(error, '网络异常，请重试'))
  if (code === 'PRICE_CHANGED') onPriceChanged?.()
}
