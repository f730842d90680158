import { DateTimePickerAndroid } from '@react-native-community/datetimepicker'
import { useEffect, useEffectEvent } from 'react'
import type { DatePickerProps } from './date-picker-sheet'

type Part = 'date' | 'time'

function ask(part: Part, value: Date) {
  return new Promise<Date | undefined>((resolve) => {
    DateTimePickerAndroid.open({
      mode: part,
      value,
      is24Hour: true,
      positiveButton: { label: '确定' },
      negativeButton: { label: '取消' },
      onValueChange: (_event, date) => resolve(date),
      onDismiss: () => resolve(undefined),
      onError: () => resolve(undefined),
    })
  })
}

/** Asks in Android's own dialogs, for the date and for the time one after the other. */
export function DatePicker({ mode, value, onPick, onCancel }: DatePickerProps) {
  const pick = useEffectEvent(async (isWanted: () => boolean) => {
    let date: Date | undefined = value
    for (const part of mode === 'datetime' ? (['date', 'time'] as const) : [mode]) {
      if (date && isWanted()) date = await ask(part, date)
    }
    if (!isWanted()) return
    if (date) onPick(date)
    else onCancel()
  })
  useEffect(() => {
    let isWanted = true
    pick(() => isWanted)
    return () => {
      isWanted = false
      DateTimePickerAndroid.dismiss('date')
      DateTimePickerAndroid.dismiss('time')
    }
  }, [])
  return null
}
