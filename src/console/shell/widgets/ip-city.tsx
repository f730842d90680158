import { useQuery } from '@tanstack/react-query'
import { View } from 'react-native'
import { queryClient } from '@/core/query/query-client'
import { Icon } from '@/core/ui/icon/icon'
import { Text } from '@/core/ui/text'
import { ipCity } from '../shell-requests'

/** Where the account and its network are, for a form to preselect; null when that cannot be read. */
export const getIpCity = () => queryClient.fetchQuery(ipCity).catch(() => null)

export function IpCityBadge() {
  const answer = useQuery(ipCity).data
  if (!answer) return null
  const city = answer.account_city_name || (answer.matched && answer.city_name) || '未识别'
  return (
    <View className="h-8 flex-row items-center gap-1.5 px-2">
      <Icon name="location-dot" tone="brand" size={13} />
      <Text numberOfLines={1} className="text-small text-muted">
        IP 城市：{city}
      </Text>
    </View>
  )
}
