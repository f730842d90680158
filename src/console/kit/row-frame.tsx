import { type ReactNode, use, useEffect, useEffectEvent, useRef } from 'react'
import { Platform, Pressable, View } from 'react-native'
import { useMeantPress } from '@/core/overlay/meant-press'
import { useReveal } from './page'
import { AdmittedContext } from './seen'

const TINTS = { ticked: 'bg-brand-soft', urgent: 'bg-danger/5' }

type Props = {
  role: 'row' | 'listitem'
  /** Each new mark scrolls the page to this row, which is outlined meanwhile. */
  mark?: object
  tint?: keyof typeof TINTS | false
  onPress?: () => void
  /** The address to which the press leads. */
  href?: string
  className: string
  children: ReactNode
}

const SAYS_PRESSABLE = { 'aria-roledescription': '行，按回车打开' }

const PRESSABLE =
  'web:focus-visible:outline-2 web:focus-visible:-outline-offset-2 web:focus-visible:outline-brand'

/** Whether text is selected: whoever drags over a number wants to copy it, not to open the row. */
const isSelectingText = () => Platform.OS === 'web' && !!window.getSelection()?.toString()

/**
 * Lets the middle button open a row's page in a second tab, and a press with Ctrl or Cmd too. A row
 * holds buttons: it cannot be a link itself.
 */
function tabOpener(href: string | undefined) {
  if (Platform.OS !== 'web' || !href) return
  const isOnRow = ({ target, button }: MouseEvent) =>
    button === 1 && !(target as Element).closest('a, button')
  return {
    // The middle button must not start the browser's scrolling.
    onMouseDown: (event: MouseEvent) => isOnRow(event) && event.preventDefault(),
    onAuxClick: (event: MouseEvent) => isOnRow(event) && window.open(href),
  }
}

/** The frame that a table's row and a grid's card share: the hover, the highlight and the press. */
export function RowFrame({ role, mark, tint, onPress, href, className, children }: Props) {
  const view = useRef<View>(null)
  const reveal = useReveal()
  const show = useEffectEvent(() => reveal(view.current))
  // An unseen page has no measures yet.
  const isAdmitted = use(AdmittedContext)
  useEffect(() => {
    if (mark && isAdmitted) show()
  }, [mark, isAdmitted])

  const ground = mark ? 'bg-warning-soft' : tint ? TINTS[tint] : 'hover:bg-ink/3'
  const look = `border-line web:transition-colors ${ground} ${className}`
  const outline = mark ? (
    <View
      testID="highlight"
      className="pointer-events-none absolute inset-0 border-2 border-warning"
    />
  ) : null
  function press(event?: object) {
    const { ctrlKey, metaKey }: Partial<MouseEvent> = event ?? {}
    if (isSelectingText()) return
    if (href && (ctrlKey || metaKey)) window.open(href)
    else onPress?.()
  }
  const meantPress = useMeantPress(press)
  return onPress ? (
    <Pressable
      ref={view}
      role={role}
      // The row is no single element to a phone's screen reader, which would not reach the buttons
      // inside.
      accessible={false}
      {...(Platform.OS === 'web' && SAYS_PRESSABLE)}
      onPress={meantPress}
      {...tabOpener(href)}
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
