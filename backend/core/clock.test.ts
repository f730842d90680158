import { localTime } from './clock'

test('answers carry the date that it is in China', () => {
  expect(localTime(Date.UTC(2026, 11, 31, 16, 5, 9))).toBe('2027-01-01T00:05:09+08:00')
})
