import { type ReactNode, useRef } from 'react'
import { ScrollView } from 'react-native'
import { KeyboardAvoid } from '@/core/ui/keyboard-avoid'
import { Screen } from '@/core/ui/screen'

type Props = {
  header: ReactNode
  /** What stands below the messages. It ends in a `BottomBar`, if there is one. */
  footer: ReactNode
  /** Whether the newest stay in sight; false for content that is read from its top. */
  followsEnd?: boolean
  children: ReactNode
}

/** A screen of messages: the newest stay in sight, above the input and the keyboard. */
export function ChatFrame({ header, footer, followsEnd = true, children }: Props) {
  const list = useRef<ScrollView>(null)
  const follow = () => {
    if (followsEnd) list.current?.scrollToEnd({ animated: false })
  }
  return (
    <Screen safeAreaEdges={footer ? ['top', 'left', 'right'] : undefined}>
      <KeyboardAvoid belowStatusBar>
        {header}
        <ScrollView
          ref={list}
          tabIndex={0}
          className="flex-1"
          contentContainerClassName="grow gap-3 p-4"
          keyboardShouldPersistTaps="handled"
          onContentSizeChange={follow}
          onLayout={follow}
        >
          {children}
        </ScrollView>
        {footer}
      </KeyboardAvoid>
    </Screen>
  )
}
