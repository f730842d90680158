import { useState } from 'react'
import { ApiError } from '@/core/api/api'
import { Alert } from '@/core/dialogs/dialog-bus'
import { fmtMoney } from '@/core/format/format'
import { reloadShown } from '@/core/query/query-client'
import { useSafeRouter } from '@/core/router/safe-router'
import { useAuthGate } from '@/session/use-auth-gate'
import type { Problem } from '../problem'
import { placeCareOrder } from './booking-requests'
import { orderBodyOf } from './order-body'
import { firstProblem } from './submit-checks'
import type { Booking } from './use-booking'

/** What happens after the payment, by order mode. */
const NEXT_STEP = {
  appointment: '预约单支付后由护理员提前报名，按时上门服务',
  auto: '支付后系统立即智能匹配护理员',
  pick: '支付成功后，附近护理员将尽快报名为您服务',
}

/** Ways to what is missing. */
interface Guide {
  openSpecs: (itemId: number) => void
  showAgreements: () => void
}

/** Turns the booking into an order that waits for its payment. */
export function useSubmit(booking: Booking, { openSpecs, showAgreements }: Guide) {
  const router = useSafeRouter()
  const { guardTrade } = useAuthGate('family')
  const [isSubmitting, setIsSubmitting] = useState(false)

  function explain({ title, message, remedy, itemId, isAgreement }: Problem) {
    if (remedy) {
      return Alert.alert(title, message, [
        { text: remedy.text, onPress: () => router.push(remedy.path) },
        { text: '取消', style: 'cancel' },
      ])
    }
    const onPress = () => {
      if (itemId !== undefined) openSpecs(itemId)
      if (isAgreement) showAgreements()
    }
    Alert.alert(title, message, [{ text: 'OK', onPress }])
  }

  async function handleSubmit() {
    if (isSubmitting || !(await guardTrade('预约服务'))) return
    const problem = firstProblem({
      ...booking,
      selected: booking.picker.selected,
      hasElderRecords: booking.elders.length > 0,
    })
    if (problem) return explain(problem)

    setIsSubmitting(true)
    try {
      const order = await placeCareOrder(orderBodyOf(booking))
      const total = `订单金额 ¥${fmtMoney(order.total_amount)}`
      Alert.alert('下单成功', `${total}\n${NEXT_STEP[booking.form.orderMode]}`, [
        {
          text: '去支付',
          onPress: () =>
            router.replace('/family/order-pay', { id: order.id, amount: order.prepaid_amount }),
        },
      ])
    } catch (error) {
      if (!(error instanceof ApiError)) {
        Alert.alert('下单失败', '网络异常，请重试')
      } else if (error.data?.code === 'PRICE_CHANGED') {
        Alert.alert('价格已更新', error.message)
        booking.askAgain()
        // The list prices beside it may have changed too.
        void reloadShown()
      } else {
        Alert.alert('下单失败', error.message)
      }
    } finally {
      setIsSubmitting(false)
    }
  }

  return { isSubmitting, handleSubmit }
}
