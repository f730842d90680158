import { View } from 'react-native'
import { Card } from '@/core/ui/card'
import { Text } from '@/core/ui/text'
import type { HostedSession } from '../caregiver-order'
import { scheduleText } from '../order-card/card-texts'
import { CardBadge, IconLine } from '../order-card/order-card'

const timeOf = ({ session_date, session_time }: HostedSession) =>
  scheduleText({ scheduled_date: session_date, scheduled_time: session_time })

/** An activity that the caregiver looks after, among her trips. */
export const HostedCard = ({ session }: { session: HostedSession }) => (
  <View className="mx-4 mt-3">
    <Card className="gap-1.5">
      <CardBadge badge={{ text: '活动安排', tone: 'brand' }} beside={`${session.guests} 人参加`} />
      <Text role="heading" className="text-lead font-bold">
        {session.title}
      </Text>
      <IconLine icon="clock" text={timeOf(session)} />
      <IconLine icon="location-dot" text={session.location} />
    </Card>
  </View>
)
