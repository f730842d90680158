import { type DateMode, readDate, writeDate } from './date-picker-text'

test.each<[string | null, DateMode, string | undefined, string | undefined]>([
  ['2026-03-09', 'date', undefined, '2026-03-09'],
  ['2026-03-09 14:05', 'date', undefined, '2026-03-09'],
  ['2026-03-09 14:05', 'datetime', undefined, '2026-03-09'],
  ['2026-03-09T14:05:30', 'datetime', 'YYYY-MM-DD HH:mm', '2026-03-09 14:05'],
  ['2026-03-09T06:05:00.000Z', 'datetime', 'YYYY-MM-DD HH:mm', '2026-03-09 14:05'],
  ['09:05', 'time', undefined, '09:05'],
  ['09:05:59', 'time', undefined, '09:05'],
  ['2026-03-09 14:05', 'time', undefined, '14:05'],
  ['09:05', 'date', undefined, undefined],
  ['25:00', 'time', undefined, undefined],
  ['2026-02-30', 'date', undefined, undefined],
  ['下周一 1', 'date', undefined, undefined],
  ['', 'date', undefined, undefined],
  [null, 'time', undefined, undefined],
])('%p in mode %s with format %s reads %s', (value, mode, format, expected) => {
  const date = readDate(value, mode)
  expect(date && writeDate(date, mode, format)).toBe(expected)
})
