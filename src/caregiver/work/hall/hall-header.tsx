import { View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { Icon } from '@/core/ui/icon/icon'
import { NO_LINE } from '@/core/ui/old-news'
import { SmartImage } from '@/core/ui/smart-image'
import { Switch } from '@/core/ui/switch'
import { Text } from '@/core/ui/text'
import type { CaregiverHall } from '../caregiver-order'

type Props = {
  hall?: CaregiverHall
  /** Nothing reaches the platform now, whatever the switch said last. */
  isCutOff: boolean
  isOnline: boolean
  toggleOnline: (wanted: boolean) => void
}

export function HallHeader({ hall, isCutOff, isOnline, toggleOnline }: Props) {
  const { top } = useSafeAreaInsets()
  return (
    <View className="bg-brand px-4 pb-3" style={{ paddingTop: top + 12 }}>
      <View className="min-h-11 flex-row items-center gap-2">
        {hall && !hall.guest ? <Avatar uri={hall.avatarUrl} /> : null}
        <Text role="heading" aria-level={1} className="flex-1 text-lead font-bold text-surface">
          {titleOf(hall)}
        </Text>
        {isCutOff ? (
          <View className="h-11 justify-center rounded-full bg-surface px-3.5">
            <Text role="status" className="font-bold text-danger">
              {NO_LINE}
            </Text>
          </View>
        ) : hall ? (
          <View className="h-11 flex-row items-center gap-2 rounded-full bg-surface pr-2 pl-3.5">
            <Text className={`font-bold ${isOnline ? 'text-brand' : 'text-muted'}`}>
              {isOnline ? '在线' : '离线'}
            </Text>
            <Switch label="在线" value={isOnline} onChange={toggleOnline} />
          </View>
        ) : null}
      </View>
    </View>
  )
}

function titleOf(hall?: CaregiverHall) {
  if (!hall) return '选单大厅'
  if (hall.guest) return '选单大厅 · 自由抢单'
  return hall.nickname ? `${hall.nickname} · 选单大厅` : '选单大厅 · 昵称待完善'
}

const Avatar = ({ uri }: { uri?: string }) =>
  uri ? (
    <SmartImage uri={uri} className="size-7 rounded-full" />
  ) : (
    <View className="size-7 items-center justify-center rounded-full bg-surface">
      <Icon name="user-nurse" tone="brand" size={15} />
    </View>
  )
