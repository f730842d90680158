import type { ReactNode } from 'react'
import { View } from 'react-native'
import { Button } from './button'
import type { DateMode } from './date-picker-text'
import { Sheet } from './sheet'

export type DatePickerProps = {
  mode: DateMode
  title: string
  /** Where the picker starts. */
  value: Date
  onPick: (date: Date) => void
  onCancel: () => void
}

type Props = Pick<DatePickerProps, 'title' | 'onCancel'> & {
  onConfirm: () => void
  canConfirm?: boolean
  children: ReactNode
}

/**
 * The sheet around the wheels of iOS and the date fields of browsers; Android brings a dialog of
 * its own.
 */
export function DatePickerSheet({
  title,
  onCancel,
  onConfirm,
  canConfirm = true,
  children,
}: Props) {
  return (
    <Sheet visible onClose={onCancel} title={title}>
      <View className="gap-5 px-5 pt-2">
        {children}
        <View className="flex-row gap-3">
          <View className="flex-1">
            <Button kind="soft" label="取消" onPress={onCancel} />
          </View>
          <View className="flex-1">
            <Button label="确定" disabled={!canConfirm} onPress={onConfirm} />
          </View>
        </View>
      </View>
    </Sheet>
  )
}
