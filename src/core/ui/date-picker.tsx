import DateTimePicker from '@react-native-community/datetimepicker'
import { useState } from 'react'
import { type DatePickerProps, DatePickerSheet } from './date-picker-sheet'

export function DatePicker({ mode, title, value, onPick, onCancel }: DatePickerProps) {
  const [date, setDate] = useState(value)
  return (
    <DatePickerSheet title={title} onCancel={onCancel} onConfirm={() => onPick(date)}>
      <DateTimePicker
        mode={mode}
        testID="date-picker"
        display="spinner"
        locale="zh-CN"
        value={date}
        onValueChange={(_event, next) => setDate(next)}
      />
    </DatePickerSheet>
  )
}
