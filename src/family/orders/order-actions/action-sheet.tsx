import type { ReactNode } from 'react'
import { Keyboard, View } from 'react-native'
import { Button, IconButton } from '@/core/ui/button'
import { AvoidingScroll } from '@/core/ui/keyboard-avoid'
import { Press } from '@/core/ui/press'
import { Sheet } from '@/core/ui/sheet'
import { Text } from '@/core/ui/text'

type Props = {
  title: string
  /** Something would be lost: a tap beside the sheet then only hides the keyboard. */
  isChanged: boolean
  closeLabel?: string
  submit: SubmitProps
  onClose: () => void
  children: ReactNode
}

/** What the family asks of the platform, with its form. Mount it anew for each time. */
export function ActionSheet({ isChanged, ...frame }: Props) {
  return (
    <Sheet visible label={frame.title} onClose={isChanged ? Keyboard.dismiss : frame.onClose}>
      <Frame {...frame} />
    </Sheet>
  )
}

function Frame({
  title,
  closeLabel = '取消',
  submit,
  onClose,
  children,
}: Omit<Props, 'isChanged'>) {
  return (
    <View className="shrink">
      <View className="flex-row items-center border-b border-line pr-2 pb-2 pl-5">
        <Text role="heading" className="flex-1 text-title font-bold">
          {title}
        </Text>
        <IconButton icon="xmark" label="关闭" tone="muted" onPress={onClose} />
      </View>
      <AvoidingScroll className="shrink grow-0" contentContainerClassName="gap-4 px-5 py-4">
        {children}
      </AvoidingScroll>
      <View className="flex-row gap-3 border-t border-line px-5 pt-3">
        <View className="flex-1">
          <Button kind="soft" label={closeLabel} onPress={onClose} />
        </View>
        <View className="flex-[1.4]">
          <Submit {...submit} />
        </View>
      </View>
    </View>
  )
}
/** The form scrolls between title and buttons, not the sheet. */
Frame.screenRole = 'list' as const

type SubmitProps = {
  label: string
  busyLabel?: string
  /** Of what cannot be taken back. */
  isGrave?: boolean
  isSending: boolean
  /** Looks as if it could not be pressed; a press says what is missing. */
  isIncomplete?: boolean
  onPress: () => void
}

function Submit({
  label,
  busyLabel = '提交中…',
  isGrave,
  isSending,
  isIncomplete,
  onPress,
}: SubmitProps) {
  const text = isSending ? busyLabel : label
  const color = isGrave ? 'bg-danger' : 'bg-brand'
  return (
    <Press
      label={text}
      disabled={isSending}
      aria-busy={isSending}
      onPress={onPress}
      className={`h-12 items-center justify-center rounded-full ${
        isSending || isIncomplete ? 'bg-[#8FA39A]' : color
      }`}
    >
      <Text numberOfLines={1} className="text-lead font-semibold text-surface">
        {text}
      </Text>
    </Press>
  )
}

/** A part of the form under its heading. */
export function Part({ title, children }: { title: string; children: ReactNode }) {
  return (
    <View className="gap-1.5">
      <Text className="font-semibold">{title}</Text>
      {children}
    </View>
  )
}
