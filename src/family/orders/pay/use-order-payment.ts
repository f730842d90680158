import { useQuery } from '@tanstack/react-query'
import { useNavigation } from 'expo-router'
import { useEffect, useRef, useState } from 'react'
import { ApiError } from '@/core/api/api'
import { confirmAsync } from '@/core/dialogs/dialog-bus'
import { fmtMoney } from '@/core/format/format'
import { safeNumber } from '@/core/format/safe'
import { useSafeRouter } from '@/core/router/safe-router'
import type { PayCreateResult } from '@/domain/orders/payment'
import { payAmount } from '../order-detail/order-buttons'
import { HAS_PAY_APPS, payWithAlipay, payWithWechat } from './app-pay'
import { type PayPage, preparePayPage } from './pay-page'
import { rememberWebPayment } from './pay-progress'
import { createPayment, orderToPay, payChannels } from './pay-requests'
import type { PayResultParams } from './pay-result'
import { creationFailure, nextStep, type PayMethod } from './pay-rules'
import { watchPayment } from './watch-payment'

type Phase =
  | { name: 'choosing' }
  /** The payment exists, and only the server can say that it is paid. */
  | { name: 'waiting'; payNo: string }
  | { name: 'failed'; text: string }

const CHOOSING: Phase = { name: 'choosing' }

interface Attempt {
  /** Asks no more whether it is paid. */
  stop(): void
}
const newAttempt = (): Attempt => ({ stop() {} })

export type OrderPayment = ReturnType<typeof useOrderPayment>

/** The way from a tap to an order that the server calls paid. */
export function useOrderPayment(orderId: number) {
  const router = useSafeRouter()
  const navigation = useNavigation()
  const query = useQuery(orderToPay(orderId))
  const channels = useQuery(payChannels).data
  const [method, setMethod] = useState<PayMethod>('wx')
  const [phase, setPhase] = useState(CHOOSING)
  const [isCreating, setIsCreating] = useState(false)
  const [notice, setNotice] = useState<string>()

  const order = query.data?.order
  const amount = order ? safeNumber(payAmount(order)) : 0
  const reload = () => void query.refetch()

  /** The running attempt: what an earlier one still brings no longer counts. */
  const attempt = useRef(newAttempt())
  function begin() {
    attempt.current.stop()
    attempt.current = newAttempt()
    return attempt.current
  }
  useEffect(
    () => () => {
      attempt.current.stop()
      attempt.current = newAttempt()
    },
    [],
  )

  function backToChoice(text: string) {
    setPhase(CHOOSING)
    setNotice(text)
  }

  async function pay() {
    if (phase.name === 'waiting' || isCreating) return
    setNotice('')
    if (channels?.[method] === false) {
      setNotice('该城市暂未开通在线支付，请选择线下支付或联系客服')
      return
    }
    const question = `将向「晴禾乐居」支付 ¥${fmtMoney(amount)}，请确认金额无误`
    if (!(await confirmAsync('确认支付', question, '确认支付', '取消'))) return

    // Nothing may wait between the tap and this.
    const page = preparePayPage()
    const current = begin()
    setIsCreating(true)
    const answer = await createPayment(method, orderId).catch((error) => {
      setPhase({ name: 'failed', text: creationFailure(error) })
      // Perhaps it was paid or cancelled elsewhere: then the order says so.
      if (error instanceof ApiError && error.status === 409) reload()
    })
    setIsCreating(false)
    if (answer && current === attempt.current) await goOn(current, answer, page)
    else page.close()
  }

  async function goOn(current: Attempt, answer: PayCreateResult, page: PayPage) {
    const payNo = answer.orderNo || `QH${orderId}`
    setPhase({ name: 'waiting', payNo })
    current.stop = watchPayment(orderId, {
      onPaid: () => showResult(payNo),
      onEnded: reload,
      onLimit: () =>
        backToChoice(
          '支付结果确认中：若您已完成支付，订单状态将在到账后自动更新，可稍后在订单列表查看',
        ),
    })

    const step = nextStep(method, answer, HAS_PAY_APPS)
    if (step.way === 'app') {
      page.close()
      return payInApp(current, answer)
    }
    await rememberWebPayment(orderId)
    if (step.way === 'page') {
      await page.open(step.address, () => backToChoice('无法打开支付页面，请稍后重试或联系客服'))
    } else {
      page.close()
      backToChoice(step.problem)
    }
  }

  async function payInApp(current: Attempt, answer: PayCreateResult) {
    const { ok, code, msg } = await (method === 'alipay'
      ? payWithAlipay(answer.orderString)
      : payWithWechat(answer))
    if (ok || current !== attempt.current) return
    current.stop()
    backToChoice(code === 'CANCELLED' ? '已取消支付' : (msg ?? ''))
  }

  function showResult(orderNo: string) {
    // Another screen may lie above this one by now: that one is not to be replaced.
    if (!navigation.isFocused()) return reload()
    const result: PayResultParams = {
      ...{ orderId, orderNo, amount, method, orderType: 'service', status: 'success' },
      paidAt: new Date().toISOString(),
    }
    router.replace('/family/pay-result', result)
  }

  return {
    ...{ query, order, amount, method, setMethod, phase, isCreating, pay, reload },
    notice: notice ?? (query.data?.wasLeft ? '上次支付未完成，请重新发起支付' : ''),
    isClosed: (one: PayMethod) => channels?.[one] === false,
    /** Back from a failure: paying takes another tap. */
    retry: () => setPhase(CHOOSING),
  }
}
