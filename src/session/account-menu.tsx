import type { ComponentProps, ReactNode } from 'react'
import { ScrollView, View } from 'react-native'
import type { AppRole } from '@/core/logins/saved-logins'
import { Screen } from '@/core/ui/screen'
import { SettingsSection } from '@/core/ui/settings-rows'
import { Text } from '@/core/ui/text'
import { useAuth } from './auth-context'
import { GuestGate } from './guest-gate'
import { PageHeader } from './page-header'

type GateProps = {
  /** Whose screen it is: the family's, unless said. */
  of?: AppRole
  /** The title of the header. A tab has none here. */
  title?: string
  /** What a guest sees in place of the screen. */
  guest: Omit<ComponentProps<typeof GuestGate>, 'role'>
  children: ReactNode
}

/** Invites a guest to log in, and leaves him where he is. The children are a `Screen`. */
export function MembersOnly({ of = 'family', title, guest, children }: GateProps) {
  const { token, role, isLoading } = useAuth()
  if (isLoading) {
    return (
      <Screen>
        <View className="flex-1 items-center justify-center">
          <Text className="text-muted">…</Text>
        </View>
      </Screen>
    )
  }
  if (token && role === of) return children
  return (
    <Screen>
      {title ? <PageHeader title={title} /> : null}
      <GuestGate role={of} {...guest} />
    </Screen>
  )
}

/** Shows `SettingsRow`s that lead to what belongs to an account. */
export function AccountMenu({ children, ...gate }: GateProps & { title: string }) {
  return (
    <MembersOnly {...gate}>
      <Screen>
        <PageHeader title={gate.title} />
        <ScrollView contentContainerClassName="px-4 pt-2 pb-8">
          <SettingsSection>{children}</SettingsSection>
        </ScrollView>
      </Screen>
    </MembersOnly>
  )
}
