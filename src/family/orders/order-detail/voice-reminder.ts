import dayjs from 'dayjs'
import { isForHome, type ServiceOrder } from '@/domain/orders/service-order'

/** What is read aloud: whom the caregiver visits, when, and what for. `today` is "YYYY-MM-DD". */
export function reminderText(order: ServiceOrder, today: string): string {
  const { elder, scheduled_date: date, scheduled_time: time = '', items_snapshot = [] } = order
  const day = !date || date === today ? '今日' : dayjs(date).format('M月D日')
  const item = items_snapshot[0]?.name || '养老服务'
  const whom = isForHome(order, elder) ? '' : `${elder?.name || '老人'}，`
  return `${whom}${day}${time.slice(0, 5)}上门服务，项目：${item}`
}
