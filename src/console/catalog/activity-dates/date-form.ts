import { isWholeBetween } from '@/console/kit'
import type { FormErrors } from '@/core/form/use-form'
import type { ActivityDate } from './date-requests'

export const EMPTY_DATE = { date: '', time: '09:00', location: '', slots: '20' }

export type DateForm = typeof EMPTY_DATE

export const formOfDate = (row: ActivityDate): DateForm => ({
  date: row.session_date,
  time: row.session_time,
  location: row.location,
  slots: String(row.total_slots),
})

export const dateErrors = ({ date, time, location, slots }: DateForm): FormErrors<DateForm> => ({
  date: date.trim() ? undefined : '请填写场次日期',
  time: time.trim() ? undefined : '请填写场次时间',
  location: location.trim() ? undefined : '请填写活动地点',
  slots: isWholeBetween(slots, 1, 1_000_000) ? undefined : '名额上限需为大于 0 的整数',
})
