import dayjs from 'dayjs'
import { inChina } from '@/core/format/china-time'

const MONTH = 'YYYY-MM'

export const curMonthStr = () => inChina().format(MONTH)

/** The month that comes `n` months after `month`, or before it. */
export const shiftMonth = (month: string, n: number) =>
  dayjs(`${month}-01`).add(n, 'month').format(MONTH)
