import { type ReactNode, useLayoutEffect, useRef } from 'react'
import { Platform, Pressable, type PressableProps, View } from 'react-native'
import { useMeantPress } from '../overlay/meant-press'

export type PressProps = Omit<PressableProps, 'children' | 'style' | 'hitSlop' | 'role'> & {
  /** What a screen reader says. Needed wherever the children are not plain text. */
  label?: string
  role?: 'button' | 'link' | 'tab' | 'radio' | 'checkbox' | 'switch'
  /**
   * The work that a press began is under way: no further press counts. In browsers it keeps the
   * focus, which a disabled button would lose.
   */
  busy?: boolean
  /** The address that a press leads to, as `useLinkTo` gives it: a second tab can open it too. */
  href?: string
  /**
   * How far the touch area reaches beyond the control, though never beyond its parent. Without it
   * the control itself is at least 44 points high and wide.
   */
  reach?: number | { top: number; bottom: number; left: number; right: number }
  children?: ReactNode
}

/** The one thing that can be pressed: everything tappable is built on it. */
export function Press({
  label,
  href,
  busy = false,
  disabled,
  role = href && !disabled ? 'link' : 'button',
  reach,
  className = '',
  children,
  ...others
}: PressProps) {
  const press = useMeantPress(others.onPress, label)
  const props = others.onPress ? { ...others, onPress: press } : others
  const isOff = disabled || busy
  const feedback = isOff || className.includes('active:') ? '' : 'active:opacity-70'
  return (
    <Pressable
      role={role}
      aria-label={label}
      hitSlop={reach}
      className={`${reach === undefined ? 'min-h-11 min-w-11' : ''} ${feedback} ${className}`}
      aria-busy={busy}
      disabled={Platform.OS === 'web' ? disabled : isOff}
      {...(Platform.OS === 'web' && !isOff && spaceKey(role, props))}
      {...props}
      {...(Platform.OS === 'web' && !isOff && href && asLink(href, props))}
      {...(busy && { onPress: undefined })}
    >
      {Platform.OS === 'web' && busy ? <BusyMark /> : null}
      {Platform.OS === 'web' && reach !== undefined ? <Reach by={reach} /> : null}
      {children}
    </Pressable>
  )
}

type Marked = {
  parentElement: {
    setAttribute: (name: string, value: string) => void
    removeAttribute: (name: string) => void
  }
}

/** Says of the button around it that it is off. As its own property it would disable it. */
function BusyMark() {
  const mark = useRef<View>(null)
  useLayoutEffect(() => {
    const button = (mark.current as unknown as Marked | null)?.parentElement
    button?.setAttribute('aria-disabled', 'true')
    return () => button?.removeAttribute('aria-disabled')
  }, [])
  return <View ref={mark} className="hidden" />
}

/**
 * Widens the touch area of a control. Browsers know none beyond an element, but touches on a child
 * count for its parent.
 */
function Reach({ by }: { by: NonNullable<PressProps['reach']> }) {
  const { top, bottom, left, right } =
    typeof by === 'number' ? { top: by, bottom: by, left: by, right: by } : by
  return (
    <View
      style={{ position: 'absolute', top: -top, bottom: -bottom, left: -left, right: -right }}
    />
  )
}

type LinkEvent = Record<'ctrlKey' | 'metaKey' | 'shiftKey', boolean> & { preventDefault(): void }

/**
 * Draws a real link. The browser follows it by itself where it opens another tab or window: with
 * Ctrl, Cmd or Shift, or with the middle button.
 */
function asLink(href: string, { onPress }: Partial<PressProps>) {
  const follow = (event: LinkEvent) => {
    if (event.ctrlKey || event.metaKey || event.shiftKey) return
    event.preventDefault()
    onPress?.(event as never)
  }
  return { href, onPress: follow as never }
}

/** Lets the space bar tick boxes as well, as people expect: in browsers it presses buttons only. */
function spaceKey(role: PressProps['role'], { onPress }: Partial<PressProps>) {
  if (role === 'button' || role === 'link') return null
  return {
    onKeyDown: (event: { key: string; preventDefault: () => void }) => {
      if (event.key !== ' ') return
      event.preventDefault()
      onPress?.(event as never)
    },
  }
}
