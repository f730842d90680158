import type { ComponentProps, ReactNode } from 'react'
import { ScrollView, View } from 'react-native'
import { Screen } from '@/core/ui/screen'
import { SettingsSection } from '@/core/ui/settings-rows'
import { Spinner } from '@/core/ui/spinner'
import { Text } from '@/core/ui/text'
import { useAuth } from '@/session/auth-context'
import { BackButton } from '@/session/back-button'
import { GuestGate } from '@/session/guest-gate'

type Props = {
  title: string
  /** What a guest sees in its place. */
  guest: Omit<ComponentProps<typeof GuestGate>, 'role'>
  /** Rows. */
  children: ReactNode
}

/** A screen of rows that lead to what belongs to the family. */
export function AccountMenu({ title, guest, children }: Props) {
  const { token, role, isLoading } = useAuth()
  if (isLoading) {
    return (
      <Screen>
        <View className="flex-1 items-center justify-center">
          <Spinner size={28} />
        </View>
      </Screen>
    )
  }
  if (!token || role !== 'family') {
    return (
      <Screen>
        <GuestGate role="family" {...guest} />
      </Screen>
    )
  }
  return (
    <Screen>
      <View className="min-h-16 flex-row items-center px-4 py-2">
        <BackButton />
        {/* As wide as the button opposite, so that the title stands in the middle. */}
        <Text role="heading" className="mr-10 flex-1 text-center text-title font-bold">
          {title}
        </Text>
      </View>
      <ScrollView contentContainerClassName="px-4 pt-2 pb-8">
        <SettingsSection>{children}</SettingsSection>
      </ScrollView>
    </Screen>
  )
}
