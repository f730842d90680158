import { usePathname } from 'expo-router'
import { View } from 'react-native'
import { IS_CAREGIVER } from '@/core/flavor'
import type { AuthProfile, Role } from '@/core/logins/saved-logins'
import { type Path, useSafeRouter } from '@/core/router/safe-router'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { Text } from '@/core/ui/text'
import { useColor } from '@/core/ui/use-color'
import { useAuth } from './auth-context'

type Props = {
  /** Where to go when there is no screen to go back to; else the home of the login. */
  fallback?: Path
  variant?: 'circle' | 'plain'
  /** Stands beside the arrow of the plain variant. */
  title?: string
  size?: number
  color?: string
  testID?: string
}

export function BackButton({
  fallback,
  variant = 'circle',
  title,
  size = 16,
  color: ownColor,
  testID,
}: Props) {
  const router = useSafeRouter()
  const { role, profile } = useAuth()
  const path = usePathname()
  const ink = useColor('ink')
  const color = ownColor ?? ink
  const isCircle = variant === 'circle'
  return (
    <Press
      label="返回"
      testID={testID}
      reach={8}
      onPress={() => {
        router.backOr(fallback ?? resolveBackFallback(role, profile, path))
      }}
      className="items-start"
    >
      {isCircle ? (
        <View className="h-10 w-10 items-center justify-center rounded-xl border border-line bg-surface">
          <Icon name="arrow-left" size={size} color={color} />
        </View>
      ) : (
        <View className="flex-row items-center gap-2">
          <Icon name="arrow-left-long" size={size} color={color} />
          {title ? (
            <Text className="text-lead font-bold" style={{ color }}>
              {title}
            </Text>
          ) : null}
        </View>
      )}
    </Press>
  )
}

const CITY_ACCOUNTS: unknown[] = ['region_master', 'region_staff']

export function resolveBackFallback(
  role: Role | null | undefined,
  profile: AuthProfile | null | undefined,
  path: string,
): Path {
  if (role === 'family') return '/'
  if (role === 'caregiver') return '/caregiver/home'
  if (path.startsWith('/branch')) return '/branch/dashboard'
  if (path.startsWith('/admin')) return '/admin/dashboard'
  if (profile?.roleScope === 'city' || CITY_ACCOUNTS.includes(profile?.accountType)) {
    return '/branch/dashboard'
  }
  if (role === 'admin') return '/admin/dashboard'
  return IS_CAREGIVER ? '/hall' : '/'
}
