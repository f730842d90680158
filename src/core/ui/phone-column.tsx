import type { ReactNode } from 'react'
import { View } from 'react-native'
import { shadows } from './theme'

type Props = {
  /** For consoles, which use the whole window. */
  wide?: boolean
  children: ReactNode
}

/** On a wide window the phone apps stand in a column of phone width. */
export function PhoneColumn({ wide = false, children }: Props) {
  return (
    <View className="flex-1 items-center bg-line">
      <View
        className="w-full flex-1 bg-page"
        style={!wide && { maxWidth: 480, boxShadow: shadows.column }}
      >
        {children}
      </View>
    </View>
  )
}
