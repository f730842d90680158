import dayjs from 'dayjs'
import { useState } from 'react'
import { View } from 'react-native'
import { type DatePickerProps, DatePickerSheet } from './date-picker-sheet'
import { readDate } from './date-picker-text'

/** Asks in one field for the date and one for the time: not every browser has a field for both. */
export function DatePicker({ mode, title, value, onPick, onCancel }: DatePickerProps) {
  const [day, setDay] = useState(dayjs(value).format('YYYY-MM-DD'))
  const [time, setTime] = useState(dayjs(value).format('HH:mm'))
  const picked = readDate(`${day} ${time}`, 'datetime')
  return (
    <DatePickerSheet
      title={title}
      onCancel={onCancel}
      canConfirm={picked !== undefined}
      onConfirm={() => picked && onPick(picked)}
    >
      <View className="flex-row gap-3">
        {mode !== 'time' && <Field type="date" label="日期" value={day} onChange={setDay} />}
        {mode !== 'date' && <Field type="time" label="时间" value={time} onChange={setTime} />}
      </View>
    </DatePickerSheet>
  )
}

type FieldProps = {
  type: 'date' | 'time'
  label: string
  value: string
  onChange: (value: string) => void
}

function Field({ type, label, value, onChange }: FieldProps) {
  return (
    <input
      type={type}
      aria-label={label}
      value={value}
      onChange={(event) => onChange(event.target.value)}
      // The whole field opens the browser's picker, not its small icon alone.
      onClick={(event) => event.currentTarget.showPicker?.()}
      className="h-12 min-w-0 flex-1 rounded-xl border border-edge bg-surface px-3 text-lead text-ink outline-brand"
    />
  )
}
