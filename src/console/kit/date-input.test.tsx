import { act, fireEvent, renderRouter, screen } from 'expo-router/testing-library'
import { useState } from 'react'
import { OverlayHost } from '@/core/overlay/overlay-host'
import { DateInput } from './date-input'

function Form() {
  const [value, setValue] = useState('2026-03-09 14:05')
  return <DateInput label="上门时间" mode="datetime" value={value} onChangeText={setValue} />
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
    fireEvent.press(screen.getByRole('button', { name: '选择上门时间' }))
    const picker = screen.getByTestId('date-picker')
    const start = picker.props.date
    act(() => picker.props.onChange({ nativeEvent: { timestamp: +new Date(2026, 4, 1, 8) } }))
    fireEvent.press(screen.getByRole('button', { name: button }))
    return start
  }
  expect(pick('取消')).toBe(+new Date(2026, 2, 9, 14, 5))
  expect(screen.getByDisplayValue('2026-03-09 14:05')).toBeOnTheScreen()
  pick('确定')
  expect(screen.getByDisplayValue('2026-05-01 08:00')).toBeOnTheScreen()
})
