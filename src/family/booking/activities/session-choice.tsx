import { View } from 'react-native'
import { ChoiceBox } from '@/core/ui/choice-box'
import { Icon } from '@/core/ui/icon/icon'
import { Text } from '@/core/ui/text'
import type { ActivitySession } from './activity-requests'
import { fullness, isJoinable, sessionBadge } from './activity-rules'

type Props = {
  session: ActivitySession
  /** Stands in for a title of the session's own. */
  name?: string
  isChosen: boolean
  onPress: () => void
}

/** One date of the activity and how many places it has left. */
export function SessionChoice({ session, name, isChosen, onPress }: Props) {
  const canJoin = isJoinable(session)
  const title = session.title || name
  const when = `${session.session_date} ${session.session_time}`
  const badge = sessionBadge(session)
  return (
    <ChoiceBox
      label={`${title}，${when}，${badge}`}
      isChosen={isChosen}
      disabled={!canJoin}
      onPress={onPress}
      className={`gap-2 p-4 ${canJoin ? '' : 'opacity-55'}`}
    >
      <View className="flex-row items-start gap-2">
        <Text className="flex-1 font-semibold">{title}</Text>
        <Text
          className={`rounded-md px-2 py-0.5 text-caption font-semibold ${
            canJoin ? 'bg-brand-soft text-brand' : 'bg-line text-muted'
          }`}
        >
          {badge}
        </Text>
      </View>
      <View className="flex-row items-center gap-2">
        <Icon name="clock" tone="muted" size={13} />
        <Text>{when}</Text>
      </View>
      <View className="flex-row gap-2">
        <View className="pt-1">
          <Icon name="location-dot" tone="muted" size={13} />
        </View>
        <Text numberOfLines={2} className="flex-1 text-muted">
          {session.location}
        </Text>
      </View>
      <View className="flex-row items-center gap-3">
        <View className="h-1.5 flex-1 overflow-hidden rounded-full bg-line">
          <View className="h-full bg-brand" style={{ width: `${fullness(session) * 100}%` }} />
        </View>
        <Text className="text-caption text-muted">
          已报名 {session.booked_slots}/{session.total_slots} 人
        </Text>
      </View>
    </ChoiceBox>
  )
}
