import { Alert } from '@/core/dialogs/dialog-bus'
import { fmtMoney } from '@/core/format/format'
import { useSafeRouter } from '@/core/router/safe-router'
import { useSending } from '@/core/use-sending'
import { useAuthGate } from '@/session/use-auth-gate'
import { explainFailure, explainProblem } from '../place-order'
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
  const { isSending, send } = useSending()

  async function handleSubmit() {
    if (!(await guardTrade('预约服务'))) return
    const problem = firstProblem({
      ...booking,
      selected: booking.picker.selected,
      hasElderRecords: booking.elders.length > 0,
    })
    if (problem) {
      const { itemId, isAgreement } = problem
      return explainProblem(problem, router, () => {
        if (itemId !== undefined) openSpecs(itemId)
        if (isAgreement) showAgreements()
      })
    }
    await send(placeIt)
  }

  async function placeIt() {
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
      explainFailure(error, booking.askAgain)
    }
  }

  return { isSubmitting: isSending, handleSubmit }
}
