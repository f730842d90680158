import { refusalText } from '@/core/api/api'
import { Alert } from '@/core/dialogs/dialog-bus'
import { fmtMoney } from '@/core/format/format'
import { useSafeRouter } from '@/core/router/safe-router'
import { Button } from '@/core/ui/button'
import { useSending } from '@/core/use-sending'
import { primeSpeechOnce } from '@/device/speech/local-speech'
import { useVerifyRetry } from '../gates/use-verify-retry'
import { offerVerification } from '../gates/verify-gates'
import { acceptOrder } from '../work-requests'
import type { Trip } from './use-trip'

/** Takes an open order. */
export function AcceptStep({ trip: { order, reloadOrder } }: { trip: Trip }) {
  const router = useSafeRouter()
  const { isSending, send } = useSending()

  const accept = () =>
    send(async () => {
      try {
        await acceptOrder(order.id)
        await reloadOrder()
      } catch (error) {
        void reloadOrder()
        if (offerVerification(error, router, { action: 'accept', orderId: order.id })) return
        Alert.alert('接单失败', refusalText(error))
      }
    })

  useVerifyRetry(({ action, orderId }) => {
    if (action === 'accept' && orderId === order.id) void accept()
  })

  function ask() {
    primeSpeechOnce()
    const income = fmtMoney(order.estimatedIncome)
    Alert.alert('确认接单', `本单预估收入 ¥${income}（履约资金池结算），确认接单？`, [
      { text: '取消', style: 'cancel' },
      { text: '确认接单', onPress: accept },
    ])
  }

  return <Button large icon="bolt" label="立即抢单" busy={isSending} onPress={ask} />
}
