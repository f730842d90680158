import { Tabs } from 'expo-router/js-tabs'
import type { ReactNode } from 'react'
import { SafeAreaInsetsContext, useSafeAreaInsets } from 'react-native-safe-area-context'
import type { IconName } from '@/core/ui/icon/glyphs'
import { Icon } from '@/core/ui/icon/icon'
import { colors } from '@/core/ui/theme'
import { usePresenceHeartbeat } from '@/device/presence-heartbeat'
import { useCart } from '@/family/booking/cart/cart-context'
import { useAuth } from '@/session/auth-context'
import { useMallEnabled } from './use-mall-enabled'

const BAR_HEIGHT = 58

/** The frame of the family app: everything else opens on top of it. */
export function TabLayout() {
  const { token, role } = useAuth()
  const { cartCount } = useCart()
  const isMallOpen = useMallEnabled()
  const { bottom } = useSafeAreaInsets()
  usePresenceHeartbeat(Boolean(token) && role === 'family')

  /** A closed tab loses its button; its path still opens. */
  const tab = (title: string, icon: IconName, isOpen = true) => ({
    title,
    tabBarIcon: ({ color }: { color: unknown }) => (
      <Icon name={icon} size={20} color={String(color)} />
    ),
    ...(!isOpen && { href: null }),
  })

  return (
    <Tabs
      screenLayout={({ children }) => <AboveBar>{children}</AboveBar>}
      screenOptions={{
        headerShown: false,
        sceneStyle: { backgroundColor: colors.page },
        tabBarStyle: {
          height: BAR_HEIGHT + bottom,
          backgroundColor: colors.surface,
          borderColor: colors.line,
        },
        tabBarActiveTintColor: colors.brand,
        tabBarInactiveTintColor: colors.muted,
        tabBarLabelPosition: 'below-icon',
        tabBarLabelStyle: { fontSize: 12, lineHeight: 16 },
        tabBarAllowFontScaling: false,
      }}
    >
      <Tabs.Screen name="index" options={tab('首页', 'house-chimney')} />
      <Tabs.Screen name="orders" options={tab('服务订单', 'clipboard-list')} />
      <Tabs.Screen name="mall" options={tab('商城', 'store', isMallOpen)} />
      <Tabs.Screen
        name="cart"
        options={{
          ...tab('购物车', 'cart-shopping', isMallOpen),
          tabBarBadge: badgeOf(cartCount),
          tabBarBadgeStyle: { backgroundColor: colors.danger, color: colors.surface },
        }}
      />
      <Tabs.Screen name="notifications" options={tab('消息', 'message')} />
      <Tabs.Screen name="profile" options={tab('我的', 'user')} />
    </Tabs>
  )
}

/** Nothing for an empty cart. */
function badgeOf(count: number) {
  if (count <= 0) return undefined
  return count > 99 ? '99+' : String(count)
}

/** The bar keeps clear of the home indicator: the screens above it need not. */
function AboveBar({ children }: { children: ReactNode }) {
  const insets = useSafeAreaInsets()
  return <SafeAreaInsetsContext value={{ ...insets, bottom: 0 }}>{children}</SafeAreaInsetsContext>
}
