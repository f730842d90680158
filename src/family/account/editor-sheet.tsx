import type { ReactNode } from 'react'
import { Keyboard, View } from 'react-native'
import { Button, IconButton } from '@/core/ui/button'
import { AvoidingScroll } from '@/core/ui/keyboard-avoid'
import { Sheet } from '@/core/ui/sheet'
import { Text } from '@/core/ui/text'

type Props = {
  title: string
  note?: string
  /** Something would be lost: a tap beside the sheet then only hides the keyboard. */
  isChanged: boolean
  saving: boolean
  saveLabel?: string
  canSave?: boolean
  onSave: () => void
  onClose: () => void
  children: ReactNode
}

/** A form that rises over its screen. Mount it anew for each record. */
export function EditorSheet({ isChanged, onClose, ...frame }: Props) {
  return (
    <Sheet visible label={frame.title} onClose={isChanged ? Keyboard.dismiss : onClose}>
      <Frame {...frame} onClose={onClose} />
    </Sheet>
  )
}

function Frame({
  title,
  note,
  saving,
  saveLabel = saving ? '保存中…' : '保存',
  canSave = true,
  onSave,
  onClose,
  children,
}: Omit<Props, 'isChanged'>) {
  return (
    <View className="shrink">
      <View className="flex-row items-start border-b border-line pr-2 pb-3 pl-5">
        <View className="flex-1 gap-0.5 pt-1.5">
          <Text role="heading" className="text-title font-bold">
            {title}
          </Text>
          {note ? <Text className="text-caption text-muted">{note}</Text> : null}
        </View>
        <IconButton icon="xmark" label="关闭" tone="muted" onPress={onClose} />
      </View>
      <AvoidingScroll className="shrink grow-0" contentContainerClassName="gap-4 px-5 py-4">
        {children}
      </AvoidingScroll>
      <View className="flex-row gap-3 border-t border-line px-5 pt-3">
        <View className="flex-1">
          <Button kind="soft" label="取消" onPress={onClose} />
        </View>
        <View className="flex-[2]">
          <Button label={saveLabel} busy={saving} disabled={!canSave} onPress={onSave} />
        </View>
      </View>
    </View>
  )
}
/** The fields scroll between title and buttons, not the sheet. */
Frame.screenRole = 'list' as const
