import type { Ref } from 'react'
import { Platform, type View } from 'react-native'
import { Press, type PressProps } from '@/core/ui/press'

const FOCUS_RING =
  'web:focus-visible:outline-2 web:focus-visible:outline-offset-1 web:focus-visible:outline-brand'

type Props = Omit<PressProps, 'reach'> & { ref?: Ref<View> }

/**
 * What can be pressed in a console: as small as a mouse likes it, with a ring for the keyboard.
 * The caller adds the `hover:` classes. On phones a finger may land a little beside it.
 */
export function Control({ className = '', ...props }: Props) {
  return (
    <Press
      reach={Platform.OS === 'web' ? 0 : 6}
      className={`web:transition-colors ${FOCUS_RING} ${className}`}
      {...props}
    />
  )
}
