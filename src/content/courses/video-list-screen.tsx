import { ScrollView, View } from 'react-native'
import { QueryView } from '@/core/query/query-view'
import { usePull } from '@/core/query/use-pull'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { useSafeRouter } from '@/core/router/safe-router'
import { Card } from '@/core/ui/card'
import { Icon } from '@/core/ui/icon/icon'
import { RefreshControl } from '@/core/ui/refresh-control'
import { Screen } from '@/core/ui/screen'
import { SmartImage } from '@/core/ui/smart-image'
import { EmptyView } from '@/core/ui/state-views'
import { Text } from '@/core/ui/text'
import { COURSE_COVER } from '@/domain/home/course-cover'
import { useAuth } from '@/session/auth-context'
import { PageHeader } from '@/session/page-header'
import { courseList, type VideoCourseListEntry } from './course-requests'

/** The courses that are on offer to this family. */
export function FamilyVideoList() {
  const { isLoading } = useAuth()
  const query = useScreenQuery({ ...courseList, enabled: !isLoading })
  const pull = usePull(query)
  return (
    <Screen>
      <PageHeader title="视频课堂" />
      <ScrollView
        contentContainerClassName="px-2.5 pb-8"
        refreshControl={<RefreshControl {...pull} />}
      >
        <QueryView query={query}>
          {(courses) =>
            courses.length === 0 ? (
              <EmptyView icon="photo-film" text="暂无课程，敬请期待" />
            ) : (
              <View className="flex-row flex-wrap">
                {courses.map((course) => (
                  <VideoRow key={course.id} {...course} />
                ))}
              </View>
            )
          }
        </QueryView>
      </ScrollView>
    </Screen>
  )
}

const GROUNDS = new Map([
  ['free', 'bg-success'],
  ['purchased', 'bg-cyan'],
  ['member', 'bg-violet'],
])

function VideoRow({ id, title, cover_url, badge, has_trial, read_count }: VideoCourseListEntry) {
  const router = useSafeRouter()
  const label = badge?.label || '免费'
  const ground = GROUNDS.get(badge?.type ?? '') ?? 'bg-orange'
  return (
    <View className="w-1/2 p-1.5">
      <Card
        flush
        fills
        label={`${title}，${label}`}
        onPress={() => router.push('/family/video-content', { id })}
      >
        <SmartImage uri={cover_url || COURSE_COVER} style={{ aspectRatio: 1.6 }} />
        {has_trial ? (
          <Text className="absolute top-2 left-2 rounded-md bg-black/70 px-1.5 text-caption text-white">
            试看
          </Text>
        ) : null}
        <Text
          className={`absolute top-2 right-2 rounded-full px-2 text-caption font-semibold text-white ${ground}`}
        >
          {label}
        </Text>
        <View className="grow justify-between gap-1.5 p-2.5">
          <Text numberOfLines={2} className="font-semibold">
            {title}
          </Text>
          <View className="flex-row items-center gap-1">
            <Icon name="circle-play" tone="muted" size={13} />
            <Text numberOfLines={1} className="flex-1 text-small text-muted">
              视频课程 · {read_count && read_count > 0 ? `${read_count} 阅读` : '新上线'}
            </Text>
          </View>
        </View>
      </Card>
    </View>
  )
}
