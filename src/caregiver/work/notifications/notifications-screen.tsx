import { FlatList, View } from 'react-native'
import { fmtDateTime } from '@/core/format/format'
import { usePull } from '@/core/query/use-pull'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { useSafeRouter } from '@/core/router/safe-router'
import { Card } from '@/core/ui/card'
import { Icon } from '@/core/ui/icon/icon'
import { RefreshControl } from '@/core/ui/refresh-control'
import { Chevron } from '@/core/ui/row'
import { Screen } from '@/core/ui/screen'
import { Text } from '@/core/ui/text'
import { type CaregiverNotice, wayOfCaregiver } from '@/domain/notices/caregiver-notice'
import { NoNotices } from '@/domain/notices/no-notices'
import { noticesOf } from '@/domain/notices/notice-requests'
import { PageHeader } from '@/session/page-header'
import { useRequireAuth } from '@/session/use-require-auth'
import { VoiceCard } from './voice-card'

export function CgNotificationsScreen() {
  const { ready } = useRequireAuth('caregiver', '/caregiver-login')
  return <Screen>{ready ? <Notices /> : null}</Screen>
}

function Notices() {
  const notices = useScreenQuery(noticesOf<CaregiverNotice>('caregiver'))
  const pull = usePull(notices)
  const { data = [] } = notices
  return (
    <View className="flex-1">
      <PageHeader title="消息通知" fallback="/hall" />
      <FlatList
        className="flex-1"
        contentContainerClassName="px-4 pt-1 pb-4 gap-3"
        data={data}
        keyExtractor={({ id }) => String(id)}
        renderItem={({ item }) => <NoticeCard notice={item} />}
        ListHeaderComponent={<VoiceCard />}
        ListEmptyComponent={<NoNotices query={notices} />}
        refreshControl={<RefreshControl {...pull} />}
      />
    </View>
  )
}

// Its list scrolls by itself.
Notices.screenRole = 'list' as const

function NoticeCard({ notice }: { notice: CaregiverNotice }) {
  const { title, content, created_at } = notice
  const router = useSafeRouter()
  const way = wayOfCaregiver(notice)
  return (
    <Card
      label={`${title}，${content}`}
      onPress={way && (() => router.push(...way))}
      className="flex-row gap-3"
    >
      <View className="size-10 items-center justify-center rounded-xl bg-brand-soft">
        <Icon name="bell" tone="brand" size={18} />
      </View>
      <View className="flex-1 gap-1">
        <Text className="font-bold">{title}</Text>
        <Text>{content}</Text>
        <Text className="text-caption text-muted">{fmtDateTime(created_at)}</Text>
      </View>
      {way ? (
        <View className="self-center">
          <Chevron />
        </View>
      ) : null}
    </Card>
  )
}
