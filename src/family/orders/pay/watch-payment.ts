import { readOrder } from './pay-requests'
import { payState } from './pay-rules'

const PERIOD = 3000
const LIMIT = 120_000

type Handlers = Record<'onPaid' | 'onEnded' | 'onLimit', () => void>

/** Asks the server until it says that the order is paid. Gives the way to stop. */
export function watchPayment(orderId: number, { onPaid, onEnded, onLimit }: Handlers): () => void {
  const started = Date.now()
  let isOver = false
  const timer = setInterval(look, PERIOD)
  function stop() {
    isOver = true
    clearInterval(timer)
  }

  async function look() {
    const state = await readOrder(orderId).then(
      ({ status }) => payState(status),
      () => 'open',
    )
    // Requests may overlap: only the first answer that decides counts.
    if (isOver) return
    const isLate = Date.now() - started > LIMIT
    if (state === 'open' && !isLate) return
    stop()
    if (state === 'paid') onPaid()
    else if (state === 'ended') onEnded()
    else onLimit()
  }

  return stop
}
