/** When a caregiver can serve. Weekday 0 is Sunday; an end before the start is next morning's. */
export interface ScheduleSlot {
  weekday: number
  start_time: string
  end_time: string
}

export const WEEKDAYS = ['周一', '周二', '周三', '周四', '周五', '周六', '周日'].map(
  (label, at) => ({ label, weekday: (at + 1) % 7 }),
)

export const BANDS = [
  { key: 'morning', name: '上午', start: '08:00', end: '12:00' },
  { key: 'afternoon', name: '下午', start: '14:00', end: '18:00' },
  { key: 'evening', name: '晚间', start: '18:00', end: '22:00' },
  { key: 'night', name: '夜间', start: '22:00', end: '06:00' },
] as const

type BandKey = (typeof BANDS)[number]['key']

/** The ticked parts of each weekday, in the order in which they were ticked. */
export type Week = Partial<Record<number, BandKey[]>>

/** A slot that is none of the bands is left out. */
export function weekOf(slots: ScheduleSlot[]): Week {
  const week: Week = {}
  for (const { weekday, start_time, end_time } of slots) {
    const band = BANDS.find(
      ({ start, end }) => String(start_time).startsWith(start) && String(end_time).startsWith(end),
    )
    if (band) week[weekday] = [...new Set([...(week[weekday] ?? []), band.key])]
  }
  return week
}

export const toggled = (keys: BandKey[] = [], key: BandKey) =>
  keys.includes(key) ? keys.filter((one) => one !== key) : [...keys, key]

export const slotsOf = (week: Week) =>
  [0, 1, 2, 3, 4, 5, 6].flatMap((weekday) =>
    (week[weekday] ?? []).map((key) => {
      const { start, end } = BANDS.find((band) => band.key === key)!
      return { weekday, startTime: start, endTime: end }
    }),
  )

/** Whether the same parts are ticked, in whatever order. */
export const isSameWeek = (one: Week, other: Week) => ticksOf(one) === ticksOf(other)

const ticksOf = (week: Week) =>
  slotsOf(week)
    .map(({ weekday, startTime }) => `${weekday} ${startTime}`)
    .sort()
    .join()
