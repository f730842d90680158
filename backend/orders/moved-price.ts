import { feesAt } from '../catalog/pricing'
import { Refusal } from '../core/answer'
import { cents, moneyText, yuan } from '../core/money'
import type { OrderRecord } from './order-record'

const NAMES = { night: '夜间服务加价', holiday: '节假日加价' }
const CODES = ['night', 'holiday'] as const

type Visit = Pick<OrderRecord, 'scheduled_date' | 'scheduled_time'>

/**
 * What moving a paid order changes of its price: it pays for night and holiday where it goes, as they
 * were when it was bought, whatever has become of the settings or of its price since. `saved` goes
 * back, in cents. Nobody can collect more from the family, so a dearer time is refused. A package has
 * one price for all times.
 */
export function movedPrice(order: OrderRecord, { scheduled_date, scheduled_time }: Visit) {
  const { hour_fees, addons_snapshot = [], total_amount = 0 } = order
  if (!hour_fees) return { saved: 0 }
  const fees = feesAt(hour_fees, scheduled_date ?? '', scheduled_time?.slice(0, 5) ?? '')
  const isFee = ({ code }: { code?: string }) => CODES.some((one) => one === code)
  const paid = addons_snapshot.filter(isFee).reduce((sum, { amount }) => sum + cents(amount), 0)
  const saved = paid - fees.night - fees.holiday
  if (saved < 0) {
    const names = CODES.filter((code) => fees[code] > 0).map((code) => NAMES[code])
    const why = `该时段含${names.join('、')}，比已付金额多 ${moneyText(-saved)}`
    throw new Refusal(409, 'DEARER', `${why}，无法直接改期。请选择其他时段，或取消后重新预约`)
  }
  if (saved === 0) return { saved }
  const total = yuan(cents(total_amount) - saved)
  const kept = CODES.filter((code) => fees[code] > 0).map((code) => ({
    code,
    name: NAMES[code],
    amount: yuan(fees[code]),
  }))
  const changes = {
    total_amount: total,
    prepaid_amount: total,
    addons_snapshot: [...addons_snapshot.filter((one) => !isFee(one)), ...kept],
  }
  return { saved, changes }
}
