import { availableTimeSlotsForDate, nextDays, TIME_SLOTS } from './time-slots'

/** A moment in China, whatever the zone of this machine. */
const at = (hour: number, minute = 0) =>
  jest.useFakeTimers({ now: Date.UTC(2026, 0, 31, hour - 8, minute) })

afterEach(() => jest.useRealTimers())

test.each([
  [9, 30, '13:00 14:00 15:00 16:00 17:00 18:00 19:00 22:00'],
  [17, 0, '19:00 22:00'],
  [17, 1, '22:00'],
  [20, 0, '22:00'],
  [20, 1, ''],
  [23, 30, ''],
])('today at %i:%i the slots left are %p', (hour, minute, slots) => {
  at(hour, minute)
  expect(availableTimeSlotsForDate('2026-01-31').join(' ')).toBe(slots)
})

test('another day has all slots', () => {
  at(23, 30)
  expect(availableTimeSlotsForDate('2026-02-01')).toEqual(TIME_SLOTS)
})

test('the next days begin tomorrow, also across the end of a month', () => {
  at(23, 59)
  expect(nextDays(2)).toEqual([
    { date: '2026-02-01', label: '2月1日', weekday: '周日', isToday: false },
    { date: '2026-02-02', label: '2月2日', weekday: '周一', isToday: false },
  ])
  expect(nextDays()).toHaveLength(7)
  expect(nextDays(0)).toEqual([])
})
