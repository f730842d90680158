import { Refusal } from '../core/answer'
import { textField } from '../core/body'
import type { Area } from '../core/platform'
import { mallOrders } from '../mall/order-record'
import { assertTestSystem, escaped, testPage } from '../meta/test-page'
import { serviceOrders } from '../orders/order-record'
import { CASHIER, paymentIdOf } from './cashier-ticket'
import { type Payment, payments } from './payment-record'
import { confirmPayment } from './payments'

/** How long a late payment takes to arrive. */
const DELAY = 15_000

const RESULTS: Record<Payment['status'], string> = {
  open: '',
  delayed: '付款已提交，稍后到账，请返回晴禾乐居查看',
  paid: '支付成功，请返回晴禾乐居查看订单',
  failed: '支付未完成，请返回晴禾乐居重新发起支付',
}

/** The page that stands in for the cashiers of WeChat and Alipay. */
export const cashier: Area = {
  name: 'cashier',
  routes(api) {
    api.get(CASHIER, 'public', ({ db, query }) => {
      assertTestSystem()
      const ticket = query.get('ticket') ?? ''
      const payment = db(payments).get(paymentIdOf(ticket) ?? 0)
      const title = '测试环境收银台'
      if (!payment) {
        const body = '<p>支付链接已失效，请返回晴禾乐居重新支付。</p>'
        return testPage({ title, status: 410, body })
      }
      const { amount, channel, pay_no, order_id, mall_order_id, status } = payment
      const order = order_id ? db(serviceOrders).get(order_id) : db(mallOrders).get(mall_order_id!)
      const channelName = channel === 'alipay' ? '支付宝' : '微信支付'
      return testPage({
        title,
        script: SCRIPT,
        body: `<p>本页代替${channelName}，不会产生真实扣款。</p>
<p>收款方 晴禾乐居<br><strong>¥${amount.toFixed(2)}</strong></p>
<p>订单 ${escaped(order!.order_no)}<br>支付单号 ${escaped(pay_no)}</p>
<p role="status">${RESULTS[status]}</p>
<form data-ticket="${escaped(ticket)}"${status === 'open' ? '' : ' hidden'}>
<button value="paid">确认支付</button>
<button value="failed" class="plain">支付失败</button>
<button value="delayed" class="plain">稍后到账</button>
</form>
<button id="back" class="plain">返回晴禾乐居</button>`,
      })
    })

    api.post(CASHIER, 'public', ({ db, now, body }) => {
      assertTestSystem()
      const payment = db(payments).get(paymentIdOf(textField(body, 'ticket')) ?? 0)
      if (!payment) throw new Refusal(410, 'TICKET_INVALID', '支付链接已失效，请返回重新支付')
      const { id, status } = payment
      if (status === 'open' && body.outcome === 'paid') confirmPayment(db, id, now)
      else if (status === 'open' && body.outcome === 'failed') {
        db(payments).update(id, { status: 'failed' })
      } else if (status === 'open' && body.outcome === 'delayed') {
        db(payments).update(id, { status: 'delayed', arrives_at: now + DELAY })
      }
      const result = db(payments).get(id)!.status
      return { status: result, message: RESULTS[result] }
    })
  },
}

const SCRIPT = `
const form = document.querySelector('form')
const result = document.querySelector('[role=status]')
document.querySelector('#back').onclick = () => {
  close()
  history.back()
}
form.onsubmit = async (event) => {
  event.preventDefault()
  const buttons = form.querySelectorAll('button')
  for (const button of buttons) button.disabled = true
  try {
    const answer = await fetch(location.pathname, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ ticket: form.dataset.ticket, outcome: event.submitter.value }),
    })
    result.textContent = (await answer.json()).message
    form.hidden = answer.ok
  } catch {
    result.textContent = '网络异常，请重试'
  }
  for (const button of buttons) button.disabled = false
}
`
