import { failureText, type Versioned } from '@/core/api/api'
import { create } from '@/core/api/request'
import { Alert } from '@/core/dialogs/dialog-bus'
import type { SafeRouter } from '@/core/router/safe-router'
import { isOutdated, refusalTitle } from '@/domain/orders/price-changed'
import type { ServiceOrder } from '@/domain/orders/service-order'
import type { Problem } from './problem'

/**
 * Places an order for what was shown, which `version` names. It is sent once: the family decides
 * whether to try again.
 */
export const placeOrder = <Body extends object>(
  address: string,
  { version, ...body }: Versioned<Body>,
) => create<ServiceOrder>(address, { body, version, noRetry: true, needs: 'id' })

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
export function explainFailure(error: unknown, onOutdated?: () => void) {
  Alert.alert(refusalTitle(error, '下单失败'), failureText(error, '网络异常，请重试'))
  if (isOutdated(error)) onOutdated?.()
}
