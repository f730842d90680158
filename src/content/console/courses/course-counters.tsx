import { View } from 'react-native'
import { Line } from '@/console/kit'
import { Icon } from '@/core/ui/icon/icon'
import type { CourseCounters } from '../../courses/video-course'

const COUNTERS = [
  { name: 'read_count', label: '阅读', icon: 'eye' },
  { name: 'like_count', label: '点赞', icon: 'heart' },
  { name: 'fav_count', label: '收藏', icon: 'bookmark' },
  { name: 'share_count', label: '分享', icon: 'share-nodes' },
] as const

/** The counters of a course, as icons. `worded` writes out what the first of them counts. */
export function Counters({ course, worded }: { course: CourseCounters; worded?: boolean }) {
  return (
    <View className="max-w-full flex-row flex-wrap gap-x-3">
      {COUNTERS.map(({ name, label, icon }, at) => {
        const count = course[name] ?? 0
        return (
          <View
            key={name}
            role="img"
            aria-label={`${label} ${count}`}
            className="flex-row items-center gap-1"
          >
            <Icon name={icon} tone="muted" size={12} />
            <Line quiet>{worded && at === 0 ? `${count} 阅读` : count}</Line>
          </View>
        )
      })}
    </View>
  )
}
