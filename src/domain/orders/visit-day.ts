import dayjs from 'dayjs'

const WEEKDAYS = '日一二三四五六'

/** Names a day as people do, seen from `today`: both are "YYYY-MM-DD". */
export function dayText(date: string, today: string) {
  const day = dayjs(date)
  const away = day.diff(today, 'day')
  if (away === 0) return '今天'
  return away === 1 ? '明天' : `${day.format('M月D日')} 周${WEEKDAYS[day.day()]}`
}
