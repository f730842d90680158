import type { Stat } from '@/console/kit'
import type { OrderFilters } from './detail-requests'
import type { CaregiverOrderStats, Period } from './detail-types'
import { PERIOD_WORDS } from './periods'

/** The orders behind a figure. */
export type OrdersAsked = OrderFilters & { title: string }

export const minutesText = (minutes?: number) => `${Math.round(minutes ?? 0)} 分钟`

export const ontimeText = ({ ontime_rate }: CaregiverOrderStats) =>
  typeof ontime_rate === 'number' ? `${ontime_rate}%` : '-'

export function figuresOf(stats: CaregiverOrderStats, period: Period) {
  const figure = (label: string, value: Stat['value'] = 0, asked: Partial<OrdersAsked> = {}) => ({
    label,
    value,
    orders: { title: `${label}明细`, period, status: '', ...asked },
  })
  const isTotal = period === 'total'
  const status = 'completed'
  const durations = { title: '服务时长构成', status }
  const taken = isTotal
    ? [
        figure('累计接单', stats.total_orders),
        figure('本月接单', stats.month_orders, { period: 'month' }),
        figure('今日接单', stats.today_orders, { period: 'day' }),
        figure('历史单日最高', stats.history_max_day),
      ]
    : [figure(`${PERIOD_WORDS[period]}接单`, stats.total_orders)]
  return [
    ...taken,
    { ...figure('已完成订单', stats.completed_orders, { status }), tone: 'success' },
    { ...figure('已取消订单', stats.cancelled_orders, { status: 'cancelled' }), tone: 'danger' },
    isTotal
      ? figure('平均服务时长', minutesText(stats.avg_duration_min), durations)
      : figure('服务总时长', minutesText(stats.total_duration_min), durations),
    figure('履约准时率', ontimeText(stats), { title: '履约准时率依据', status }),
  ] satisfies (Stat & { orders: OrdersAsked })[]
}
