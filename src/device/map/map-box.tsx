import type { ReactNode } from 'react'
import { View } from 'react-native'

/** The frame of the map: empty as long as the map service cannot be reached. */
export function MapBox({ height = 300, children }: { height?: number; children: ReactNode }) {
  return (
    <View
      className="overflow-hidden rounded-2xl bg-muted-soft"
      style={{ height: Math.max(0, height) }}
    >
      {children}
    </View>
  )
}
