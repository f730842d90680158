import dayjs from 'dayjs'

const MONTH = 'YYYY-MM'

export const curMonthStr = () => dayjs().format(MONTH)

/** The month that comes `n` months after `month`, or before it. */
export const shiftMonth = (month: string, n: number) =>
  dayjs(`${month}-01`).add(n, 'month').format(MONTH)
