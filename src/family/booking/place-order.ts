import { ApiError, api } from '@/core/api/api'
import { Alert } from '@/core/dialogs/dialog-bus'
import { reloadShown } from '@/core/query/query-client'
import type { SafeRouter } from '@/core/router/safe-router'
import type { ServiceOrder } from '@/domain/orders/service-order'
import type { Problem } from './problem'

/** Sent once: the family decides whether to try again. */
export async function placeOrder(path: string, body: object): Promise<ServiceOrder> {
  const order = await api<ServiceOrder>(path, { method: 'POST', body, noRetry: true })
  if (!(Number(order?.id) > 0)) throw new Error('The answer is no order')
  return order
}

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

/** Says why there is no order. Where the price was no longer right, the prices are read again. */
export function explainFailure(error: unknown, onPriceChanged?: () => void) {
  if (!(error instanceof ApiError)) return Alert.alert('下单失败', '网络异常，请重试')
  if (error.data?.code !== 'PRICE_CHANGED') return Alert.alert('下单失败', error.message)
  Alert.alert('价格已更新', error.message)
  onPriceChanged?.()
  void reloadShown()
}
