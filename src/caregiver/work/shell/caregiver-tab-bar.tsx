import { usePathname } from 'expo-router'
import { View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { type Path, useSafeRouter } from '@/core/router/safe-router'
import { CountBadge } from '@/core/ui/count-badge'
import type { IconName } from '@/core/ui/icon/glyphs'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { CAREGIVER_TAB_BAR_HEIGHT } from '@/core/ui/tab-bar-size'
import { Text } from '@/core/ui/text'
import { useAssigned } from '../order-card/use-assigned'
import { emitCaregiverTabReselect } from './tab-reselect'

const TABS = [
  { key: 'hall', label: '选单', path: '/hall', icon: 'bolt' },
  { key: 'orders', label: '派单', path: '/caregiver/orders', icon: 'paper-plane' },
  { key: 'schedule', label: '预约', path: '/caregiver/schedule', icon: 'calendar-check' },
  { key: 'wallet', label: '收入', path: '/caregiver/wallet', icon: 'wallet' },
  { key: 'profile', label: '我的', path: '/caregiver/profile', icon: 'user-nurse' },
] as const satisfies { key: string; label: string; path: Path; icon: IconName }[]

export function CaregiverTabBar() {
  const current = usePathname()
  const router = useSafeRouter()
  const { bottom } = useSafeAreaInsets()
  const assigned = useAssigned()?.length ?? 0

  /**
   * Opens a tab. The hall stays below and at most one tab lies on it: each screen that piled up
   * would poll on.
   */
  const open = (path: Path) => (current === '/hall' ? router.push(path) : router.dismissTo(path))

  return (
    <View className="border-line border-t bg-page" style={{ paddingBottom: bottom }}>
      <View role="tablist" className="flex-row" style={{ height: CAREGIVER_TAB_BAR_HEIGHT }}>
        {TABS.map(({ key, label, path, icon }) => {
          const isActive = path === current
          const count = key === 'orders' ? assigned : 0
          return (
            <Press
              key={key}
              role="tab"
              label={count ? `${label}，${count} 单待确认` : label}
              aria-selected={isActive}
              onPress={isActive ? emitCaregiverTabReselect : () => open(path)}
              className="flex-1 items-center justify-center gap-1"
            >
              <View>
                <Icon name={icon} size={20} tone={isActive ? 'brand' : 'muted'} />
                <CountBadge count={count} />
              </View>
              <Text
                className={`text-caption ${isActive ? 'font-bold text-brand' : 'font-semibold text-muted'}`}
              >
                {label}
              </Text>
            </Press>
          )
        })}
      </View>
    </View>
  )
}
