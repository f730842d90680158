import { act, fireEvent, renderRouter, screen } from 'expo-router/testing-library'
import { useState } from 'react'
import { OverlayHost } from '../overlay/overlay-host'
import { type DateMode, readDate, writeDate } from './date-picker-text'
import { SmartDateInput } from './smart-date-input'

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

function Form() {
  const [value, setValue] = useState('2026-03-09 14:05')
  return (
    <SmartDateInput
      label="上门时间"
      mode="datetime"
      displayFormat="YYYY-MM-DD HH:mm"
      value={value}
      onChange={setValue}
    />
  )
}

test('the picker starts at the value, and only "确定" takes what is picked', () => {
  renderRouter({
    index: () => (
      <OverlayHost>
        <Form />
      </OverlayHost>
    ),
  })
  const pick = (button: string) => {
    fireEvent.press(screen.getByRole('button', { name: /^上门时间/ }))
    const picker = screen.getByTestId('date-picker')
    const start = picker.props.date
    act(() => picker.props.onChange({ nativeEvent: { timestamp: +new Date(2026, 4, 1, 8) } }))
    fireEvent.press(screen.getByRole('button', { name: button }))
    return start
  }
  expect(pick('取消')).toBe(+new Date(2026, 2, 9, 14, 5))
  expect(screen.getByText('2026-03-09 14:05')).toBeOnTheScreen()
  pick('确定')
  expect(screen.getByText('2026-05-01 08:00')).toBeOnTheScreen()
})
