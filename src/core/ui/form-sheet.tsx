import type { ComponentProps, ReactNode, Ref } from 'react'
import { type ScrollView, View } from 'react-native'
import { type NewerForm, newerValues } from '../form/newer-values'
import { useSafeClose } from '../form/unsaved-input'
import { Button, IconButton } from './button'
import { AvoidingScroll } from './keyboard-avoid'
import { Sheet } from './sheet'
import { Text } from './text'

type Props = {
  title: string
  note?: string
  /**
   * Whether closing would lose something: it asks then, and a tap beside the sheet only hides the
   * keyboard. False where the caller keeps what was typed.
   */
  hasWork: boolean
  /** Keeps the sheet open when somebody taps beside it, also while it is empty. */
  staysOnBackdrop?: boolean
  closeLabel?: string
  /** Leads one step back in a form of several, in place of the button that closes. */
  onBack?: () => void
  submit: ComponentProps<typeof Button> & { busyLabel?: string }
  /** The form of a saved record, which another phone may have changed meanwhile. */
  newer?: NewerForm
  onClose: () => void
  /** Reaches the scroll view of a long form that leads to its errors itself. */
  scroller?: Ref<ScrollView>
  children: ReactNode
}

/** A form that rises over its screen. Mount it anew for each use. */
export function FormSheet({ hasWork, staysOnBackdrop, ...frame }: Props) {
  const close = useSafeClose(hasWork, frame.onClose)
  return (
    <Sheet visible label={frame.title} onClose={close} staysOnBackdrop={hasWork || staysOnBackdrop}>
      <Frame {...frame} onClose={close} />
    </Sheet>
  )
}

function Frame({
  title,
  note,
  closeLabel = '取消',
  submit: { busyLabel = '提交中…', ...submit },
  onBack,
  onClose,
  scroller,
  newer = {},
  children,
}: Omit<Props, 'hasWork' | 'staysOnBackdrop'>) {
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
      <AvoidingScroll
        ref={scroller}
        className="shrink grow-0"
        contentContainerClassName="gap-4 px-5 py-4"
      >
        {children}
      </AvoidingScroll>
      <NewerStrip {...newer} />
      <View className="flex-row gap-3 border-t border-line px-5 pt-3">
        <View className="min-w-[32%]">
          <Button kind="soft" label={onBack ? '上一步' : closeLabel} onPress={onBack ?? onClose} />
        </View>
        <View className="flex-1">
          <Button {...submit} label={submit.busy ? busyLabel : submit.label} />
        </View>
      </View>
    </View>
  )
}
/** The fields scroll between title and buttons, not the sheet. */
Frame.screenRole = 'list' as const

/** Stands above the button that saves a record which somebody else of the family may have changed. */
export function NewerStrip(form: NewerForm) {
  const newer = newerValues(form, '家人')
  if (!newer) return null
  return (
    <View role="status" className="flex-row items-center gap-3 bg-warning-soft px-5 py-2.5">
      <Text className="flex-1 text-warning">{newer.text}</Text>
      <Button small kind="soft" {...newer.action} />
    </View>
  )
}

/** A part of the form under its heading, for what is no `Field`. */
export function FormPart({ title, children }: { title: string; children: ReactNode }) {
  return (
    <View className="gap-1.5">
      <Text className="font-semibold">{title}</Text>
      {children}
    </View>
  )
}
