import { View } from 'react-native'
import { useSafeRouter } from '@/core/router/safe-router'
import { Card } from '@/core/ui/card'
import { Icon } from '@/core/ui/icon/icon'
import { Chevron } from '@/core/ui/row'
import { Text } from '@/core/ui/text'
import { useUnreadNotices } from '@/domain/notices/use-unread-notices'
import { useAssigned } from '../order-card/use-assigned'

/**
 * The newest unread notice. Nothing else here would tell of an order that was called off and has left
 * the hall, of a re-check that is due tomorrow or of a withdrawal that was refused.
 */
export function NewsStrip() {
  const router = useSafeRouter()
  const assigned = useAssigned() ?? []
  const news = useUnreadNotices('caregiver').filter(
    // News of assigned orders is left out: those have a card of their own.
    ({ order_id }) => !assigned.some(({ id }) => id === order_id),
  )
  const [newest] = news
  if (!newest) return null
  const more = news.length > 1 ? `（共 ${news.length} 条未读）` : ''
  return (
    <View className="mx-4 mt-3">
      <Card
        label={`${newest.title}${more}，${newest.content}`}
        onPress={() => router.push('/caregiver/notifications')}
        className="flex-row items-center gap-3"
      >
        <Icon name="bell" tone="danger" size={18} />
        <View className="flex-1">
          <Text className="font-bold">
            {newest.title}
            {more}
          </Text>
          <Text numberOfLines={2}>{newest.content}</Text>
        </View>
        <Chevron />
      </Card>
    </View>
  )
}
