import type { ReactNode } from 'react'
import { Platform, Pressable, type PressableProps, View } from 'react-native'

export type PressProps = Omit<PressableProps, 'children' | 'style' | 'hitSlop' | 'role'> & {
  /** What a screen reader says. Needed wherever the children are not plain text. */
  label?: string
  role?: 'button' | 'link' | 'tab' | 'radio' | 'checkbox' | 'switch'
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
  role = 'button',
  reach,
  className = '',
  children,
  ...props
}: PressProps) {
  const feedback = props.disabled || className.includes('active:') ? '' : 'active:opacity-70'
  return (
    <Pressable
      role={role}
      aria-label={label}
      hitSlop={reach}
      className={`${reach === undefined ? 'min-h-11 min-w-11' : ''} ${feedback} ${className}`}
      {...(Platform.OS === 'web' && spaceKey(role, props))}
      {...props}
    >
      {Platform.OS === 'web' && reach !== undefined ? <Reach by={reach} /> : null}
      {children}
    </Pressable>
  )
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

/** Lets the space bar tick boxes as well, as people expect: in browsers it presses buttons only. */
function spaceKey(role: PressProps['role'], { disabled, onPress }: Partial<PressProps>) {
  if (role === 'button' || role === 'link' || disabled) return null
  return {
    onKeyDown: (event: { key: string; preventDefault: () => void }) => {
      if (event.key !== ' ') return
      event.preventDefault()
      onPress?.(event as never)
    },
  }
}
