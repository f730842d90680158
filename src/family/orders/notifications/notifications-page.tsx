import { FlatList, View } from 'react-native'
import { fmtDateTime } from '@/core/format/format'
import { usePull } from '@/core/query/use-pull'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { useSafeRouter } from '@/core/router/safe-router'
import { Card } from '@/core/ui/card'
import { Icon } from '@/core/ui/icon/icon'
import { KindIcon } from '@/core/ui/record-kind'
import { RefreshControl } from '@/core/ui/refresh-control'
import { Chevron } from '@/core/ui/row'
import { Screen } from '@/core/ui/screen'
import { StatusPill } from '@/core/ui/status-pill'
import { Text } from '@/core/ui/text'
import type { FamilyNotice } from '@/domain/notices/family-notice'
import { NoNotices } from '@/domain/notices/no-notices'
import { noticesOf } from '@/domain/notices/notice-requests'
import { useAuth } from '@/session/auth-context'
import { GuestGate } from '@/session/guest-gate'
import { PageHeader } from '@/session/page-header'
import { noticeKind, noticeText, wayOf } from './notice-kind'

/** Shows what has happened, and the way to customer service. */
export function NotificationsPage() {
  const { token } = useAuth()
  return (
    <Screen>{token ? <Notices /> : <GuestGate role="family" title="登录后查看消息通知" />}</Screen>
  )
}

function Notices() {
  const notices = useScreenQuery(noticesOf<FamilyNotice>('family'))
  const pull = usePull(notices)
  const { data = [] } = notices
  return (
    <View className="flex-1">
      <PageHeader isTab title="消息" />
      <View className="px-4 pb-2">
        <SupportCard />
      </View>
      <FlatList
        // The list itself takes the keyboard's focus: not every notice can be pressed, and it has
        // to scroll.
        tabIndex={0}
        className="flex-1"
        contentContainerClassName="px-4 pt-2 pb-4 gap-3"
        data={data}
        keyExtractor={({ id }) => String(id)}
        renderItem={({ item }) => <NoticeCard notice={item} />}
        ListHeaderComponent={
          data.length > 0 ? (
            <Text role="heading" className="text-caption font-bold text-muted">
              订单 / 客服工单 / 活动通知
            </Text>
          ) : null
        }
        ListEmptyComponent={<NoNotices query={notices} />}
        refreshControl={<RefreshControl {...pull} />}
      />
    </View>
  )
}

// Its list scrolls by itself.
Notices.screenRole = 'list' as const

function SupportCard() {
  const router = useSafeRouter()
  const text = '咨询对接本地城市客服 ｜ 投诉直达总部质控'
  return (
    <Card
      label={`联系客服，${text}`}
      onPress={() => router.push('/family/chat', { convScene: 'support' })}
      className="flex-row items-center gap-3"
    >
      <View className="size-11 items-center justify-center rounded-xl bg-brand">
        <Icon name="headset" tone="surface" size={20} />
      </View>
      <View className="flex-1">
        <Text className="text-lead font-bold">联系客服</Text>
        <Text className="text-caption text-muted">{text}</Text>
      </View>
      <Chevron />
    </Card>
  )
}

function NoticeCard({ notice }: { notice: FamilyNotice }) {
  const router = useSafeRouter()
  const kind = noticeKind(notice)
  const way = wayOf(notice)
  return (
    <Card
      label={`${notice.read ? '' : '未读，'}${noticeText(notice.title)}，${noticeText(notice.content)}`}
      onPress={way && (() => router.push(...way))}
      className="flex-row gap-3"
    >
      <KindIcon kind={kind} />
      <View className="flex-1 gap-1">
        <View className="flex-row items-center gap-2">
          <StatusPill status={{ ...kind, text: kind.label }} />
          <Text className="flex-1 font-bold">{noticeText(notice.title)}</Text>
          {notice.read ? null : (
            <View role="img" aria-label="未读" className="size-2 rounded-full bg-danger" />
          )}
        </View>
        <Text>{noticeText(notice.content)}</Text>
        <Text className="text-caption text-muted">{fmtDateTime(notice.created_at)}</Text>
      </View>
      {way ? (
        <View className="self-center">
          <Chevron />
        </View>
      ) : null}
    </Card>
  )
}
