import { usePathname } from 'expo-router'
import { View } from 'react-native'
import { Screen } from '@/core/ui/screen'
import { BackButton } from '@/session/back-button'
import { ExpiredNotice } from '@/session/expired-notice'
import { ComingSoon } from './coming-soon'

/** Stands on every path whose screen is not built yet. */
export function PlaceholderScreen() {
  // The frame of these consoles has the ways out.
  if (/^\/(admin|branch)\//.test(usePathname())) return <ComingSoon />
  return (
    <Screen>
      <View className="gap-4 px-4 py-3">
        <View className="flex-row">
          <BackButton />
        </View>
        <ExpiredNotice />
      </View>
      <ComingSoon />
    </Screen>
  )
}
