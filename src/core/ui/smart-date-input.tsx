import { useState } from 'react'
import { Keyboard, type StyleProp, View, type ViewStyle } from 'react-native'
import { inChina } from '../format/china-time'
import { DatePicker } from './date-picker'
import { type DateMode, readDate, writeDate } from './date-picker-text'
import { Icon } from './icon/icon'
import { Press } from './press'
import { Text } from './text'

type Props = {
  label?: string
  value: string | null | undefined
  onChange: (value: string) => void
  placeholder?: string
  mode?: DateMode
  /** Of the shown text and of the value alike, as in "YYYY-MM-DD HH:mm". */
  displayFormat?: string
  /** Of the box, to match the form around it. */
  inputStyle?: StyleProp<ViewStyle>
}

export function SmartDateInput({
  label,
  value,
  onChange,
  placeholder = '请选择',
  mode = 'date',
  displayFormat,
  inputStyle,
}: Props) {
  const [isOpen, setOpen] = useState(false)
  const date = readDate(value, mode)
  const text = date ? writeDate(date, mode, displayFormat) : placeholder
  return (
    <View className="gap-1.5">
      {label ? <Text className="font-semibold">{label}</Text> : null}
      <Press
        label={label ? `${label} ${text}` : text}
        onPress={() => {
          Keyboard.dismiss()
          setOpen(true)
        }}
      >
        <View
          className="min-h-12 flex-row items-center gap-2 rounded-xl border border-edge bg-surface px-3"
          style={inputStyle}
        >
          <Text className={`flex-1 ${value ? 'text-ink' : 'text-muted'}`}>{text}</Text>
          <Icon name={mode === 'time' ? 'clock' : 'calendar'} tone="muted" />
        </View>
      </Press>
      {isOpen && (
        <DatePicker
          mode={mode}
          title={label ?? placeholder}
          value={date ?? inChina().toDate()}
          onCancel={() => setOpen(false)}
          onPick={(picked) => {
            setOpen(false)
            onChange(writeDate(picked, mode, displayFormat))
          }}
        />
      )}
    </View>
  )
}
