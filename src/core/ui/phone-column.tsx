import { createContext, type ReactNode, use } from 'react'
import { useWindowDimensions, View } from 'react-native'
import { shadows } from './theme'

type Props = {
  /** For consoles, which use the whole window. */
  wide?: boolean
  children: ReactNode
}

const WideContext = createContext(false)

/** Whether this is a back office, whose clerks do the same things all day. */
export const useIsConsole = () => use(WideContext)

/** Whether this is a console in a window that is wider than a phone: it is used with a mouse. */
export function useIsDesk() {
  const { width } = useWindowDimensions()
  return useIsConsole() && width >= 640
}

/** Holds the phone apps in a column of phone width on a wide window. */
export function PhoneColumn({ wide = false, children }: Props) {
  return (
    <View className="flex-1 items-center bg-line">
      <View
        className="w-full flex-1 bg-page"
        style={!wide && { maxWidth: 480, boxShadow: shadows.column }}
      >
        <WideContext value={wide}>{children}</WideContext>
      </View>
    </View>
  )
}
