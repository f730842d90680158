import { type ReactNode, useEffect, useEffectEvent, useRef } from 'react'
import { Platform, Pressable, View } from 'react-native'
import { useReveal } from './page'

const TINTS = { ticked: 'bg-brand-soft', urgent: 'bg-danger/5' }

type Props = {
  role: 'row' | 'listitem'
  /** Each new mark scrolls the page to this row, which is outlined meanwhile. */
  mark?: object
  tint?: keyof typeof TINTS | false
  onPress?: () => void
  className: string
  children: ReactNode
}

const PRESSABLE =
  'web:focus-visible:outline-2 web:focus-visible:-outline-offset-2 web:focus-visible:outline-brand'

/** Whether text is selected: whoever drags over a number wants to copy it, not to open the row. */
const isSelectingText = () => Platform.OS === 'web' && !!window.getSelection()?.toString()

/** The frame that a table's row and a grid's card share: the hover, the highlight and the press. */
export function RowFrame({ role, mark, tint, onPress, className, children }: Props) {
  const view = useRef<View>(null)
  const reveal = useReveal()
  const show = useEffectEvent(() => reveal(view.current))
  useEffect(() => {
    if (mark) show()
  }, [mark])

  const ground = mark ? 'bg-warning-soft' : tint ? TINTS[tint] : 'hover:bg-ink/3'
  const look = `border-line web:transition-colors ${ground} ${className}`
  const outline = mark ? (
    <View
      testID="highlight"
      className="pointer-events-none absolute inset-0 border-2 border-warning"
    />
  ) : null
  return onPress ? (
    <Pressable
      ref={view}
      role={role}
      // Or a phone's screen reader would not reach the buttons inside.
      accessible={false}
      onPress={() => isSelectingText() || onPress()}
      className={`${look} ${PRESSABLE}`}
    >
      {children}
      {outline}
    </Pressable>
  ) : (
    <View ref={view} role={role} className={look}>
      {children}
      {outline}
    </View>
  )
}
