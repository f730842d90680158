import { useState } from 'react'
import { inChina } from '@/core/format/china-time'
import { DatePicker } from '@/core/ui/date-picker'
import { readDate, writeDate } from '@/core/ui/date-picker-text'
import { IconButton } from './button'
import { Input, type InputProps } from './field'

const FORMATS = { date: 'YYYY-MM-DD', time: 'HH:mm', datetime: 'YYYY-MM-DD HH:mm' }

export type DateInputProps = Pick<
  InputProps,
  'label' | 'value' | 'onChangeText' | 'error' | 'editable' | 'focusCount'
> & { mode?: keyof typeof FORMATS }

/** A bare box for "YYYY-MM-DD", "HH:mm" or both, typed or picked; "" is none. */
export function DateInput({ mode = 'date', ...input }: DateInputProps) {
  const [isOpen, setOpen] = useState(false)
  return (
    <>
      <Input
        placeholder={FORMATS[mode]}
        suffix={
          <IconButton
            icon={mode === 'time' ? 'clock' : 'calendar'}
            label={`选择${input.label}`}
            disabled={input.editable === false}
            onPress={() => setOpen(true)}
          />
        }
        {...input}
      />
      {isOpen && (
        <DatePicker
          mode={mode}
          title={input.label}
          value={readDate(input.value, mode) ?? inChina().toDate()}
          onCancel={() => setOpen(false)}
          onPick={(picked) => {
            setOpen(false)
            input.onChangeText(writeDate(picked, mode, FORMATS[mode]))
          }}
        />
      )}
    </>
  )
}
