import type { ComponentProps } from 'react'
import { View } from 'react-native'
import { Screen } from '@/core/ui/screen'
import { CaregiverTabBar } from './caregiver-tab-bar'

/**
 * The frame of the five tab screens. The bar stands below the content and keeps clear of the home
 * indicator itself; what scrolls ends with `CAREGIVER_CONTENT_BOTTOM_PADDING`.
 */
export function CaregiverScreen({
  safeAreaEdges = ['top', 'left', 'right'],
  ...props
}: ComponentProps<typeof Screen>) {
  return (
    <View className="flex-1">
      <Screen safeAreaEdges={safeAreaEdges} {...props} />
      <CaregiverTabBar />
    </View>
  )
}
