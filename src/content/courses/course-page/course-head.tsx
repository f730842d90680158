import { View } from 'react-native'
import { fmtDate } from '@/core/format/format'
import { useAction } from '@/core/query/use-action'
import { safeToast } from '@/core/toast/toast'
import type { IconName } from '@/core/ui/icon/glyphs'
import { Icon } from '@/core/ui/icon/icon'
import { Press, type PressProps } from '@/core/ui/press'
import { SmartImage } from '@/core/ui/smart-image'
import { StatusPill } from '@/core/ui/status-pill'
import { Text } from '@/core/ui/text'
import type { ColorToken, Tone } from '@/core/ui/theme'
import { copyToClipboard } from '@/device/clipboard'
import { useAuth } from '@/session/auth-context'
import { getSiteOrigin } from '../../site-origin'
import { interact, type ShownCourse, type VideoCourseView } from '../course-requests'
import { fmtStat, hasFullAccess } from './course-rules'
import { openShareSheet } from './share-sheet'

const BADGE_TONES = new Map<string, Tone>([
  ['free', 'brand'],
  ['purchased', 'success'],
  ['member', 'orange'],
])

/** The head of a course's page: cover, badge, title and counters. */
export function CourseHead({ view }: { view: VideoCourseView }) {
  const { video: course, badge } = view
  return (
    <>
      {course.cover_url ? <SmartImage uri={course.cover_url} className="aspect-video" /> : null}
      <View className="gap-1.5 px-4 pt-4 pb-2">
        {badge && (badge.type !== 'free' || hasFullAccess(view)) ? (
          <StatusPill
            status={{ text: badge.label, tone: BADGE_TONES.get(badge.type) ?? 'danger' }}
          />
        ) : null}
        <Text role="heading" className="text-title font-bold">
          {course.title}
        </Text>
        {course.subtitle ? <Text className="text-muted">{course.subtitle}</Text> : null}
        <Counters {...course} />
      </View>
    </>
  )
}

function Counters({ id, liked, favored, published_at, ...counts }: ShownCourse) {
  const { profile } = useAuth()
  const like = useAction(() => interact(id, liked ? 'unlike' : 'like'), { reload: false })
  const favor = useAction(() => interact(id, favored ? 'unfav' : 'fav'), { reload: false })
  const share = useAction(() => shareCourse(id, profile?.id), {
    reload: false,
    failed: () => safeToast('info', '请通过系统分享按钮转发'),
  })
  return (
    <View className="flex-row flex-wrap items-center gap-x-2">
      <Text className="pr-1 text-caption text-muted">{fmtStat(counts.read_count)} 阅读</Text>
      <Counter
        icon="thumbs-up"
        label={liked ? '取消点赞' : '点赞'}
        tone={liked ? 'brand' : undefined}
        count={counts.like_count}
        onPress={() => like.run()}
      />
      <Counter
        icon="star"
        label={favored ? '取消收藏' : '收藏'}
        tone={favored ? 'warning' : undefined}
        count={counts.fav_count}
        onPress={() => favor.run()}
      />
      <Counter
        icon="share-nodes"
        label="分享"
        count={counts.share_count}
        onPress={() => share.run()}
      />
      {published_at ? (
        <Text className="ml-auto text-caption text-muted">{fmtDate(published_at)}</Text>
      ) : null}
    </View>
  )
}

async function shareCourse(id: number, sharerId: number | string | undefined) {
  // The count is not waited for: browsers allow clipboard and sheet only right after the tap.
  interact(id, 'share').catch(() => {})
  const link = `${getSiteOrigin()}/family/video-content?id=${id}${sharerId ? `&share=${sharerId}` : ''}`
  if (!(await copyToClipboard(link))) throw new Error('The clipboard has refused')
  safeToast('success', '专属链接已复制')
  await openShareSheet(link)
}

type CounterProps = Pick<PressProps, 'onPress'> & {
  icon: IconName
  label: string
  /** The colour of a counter that is switched on. */
  tone?: ColorToken
  count?: number
}

const Counter = ({ icon, label, tone, count, onPress }: CounterProps) => (
  <Press
    label={`${label} ${fmtStat(count)}`}
    onPress={onPress}
    className="flex-row items-center justify-center gap-1 px-1"
  >
    <Icon name={icon} tone={tone ?? 'faint'} size={17} />
    <Text className={`text-caption ${tone ? 'font-semibold' : 'text-muted'}`}>
      {fmtStat(count)}
    </Text>
  </Press>
)
