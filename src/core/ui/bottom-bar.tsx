import { View, type ViewProps } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { useKeyboardShown } from './keyboard-shown'
import { shadows } from './theme'

type Props = Omit<ViewProps, 'style'> & {
  /** For a bar that comes up over a list once something is chosen. It sets its own inner space. */
  raised?: boolean
}

/**
 * Holds the next step, always in sight below what scrolls. It keeps clear of the home indicator
 * itself: its `Screen` leaves the bottom edge out.
 */
export function BottomBar({ raised = false, className = '', ...view }: Props) {
  const inset = useSafeAreaInsets().bottom
  const bottom = useKeyboardShown() ? 0 : inset
  const look = raised ? 'rounded-t-2xl' : 'border-t border-line px-4 pt-2.5'
  return (
    <View
      {...view}
      className={`bg-surface ${look} ${className}`}
      style={
        raised
          ? { paddingBottom: bottom + 12, boxShadow: shadows.bar }
          : { paddingBottom: bottom + 10 }
      }
    />
  )
}
