import { useState } from 'react'
import { ScrollView, View } from 'react-native'
import { QueryView } from '@/core/query/query-view'
import { usePull } from '@/core/query/use-pull'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { RefreshControl } from '@/core/ui/refresh-control'
import { Screen } from '@/core/ui/screen'
import { EmptyView } from '@/core/ui/state-views'
import { CAREGIVER_CONTENT_BOTTOM_PADDING } from '@/core/ui/tab-bar-size'
import { Text } from '@/core/ui/text'
import { useAuth } from '@/session/auth-context'
import { PageHeader } from '@/session/page-header'
import { studyCentre } from '../study-requests'
import { LeaderboardSheet } from './leaderboard-sheet'
import { TaskCard } from './task-card'

export function CaregiverLearningScreen() {
  const { isLoading } = useAuth()
  const query = useScreenQuery({ ...studyCentre, enabled: !isLoading })
  const pull = usePull(query)
  const [isBoardOpen, setBoardOpen] = useState(false)
  return (
    <Screen>
      <PageHeader title="学习中心" />
      <ScrollView
        contentContainerClassName="gap-3 px-4 pt-2"
        contentContainerStyle={{ paddingBottom: CAREGIVER_CONTENT_BOTTOM_PADDING }}
        refreshControl={<RefreshControl {...pull} />}
      >
        <QueryView query={query}>
          {({ points, rank, tasks }) => (
            <>
              <PointsCard points={points} rank={rank} onPress={() => setBoardOpen(true)} />
              {tasks.length === 0 && (
                <EmptyView
                  icon="graduation-cap"
                  text="暂无学习任务"
                  hint="管理员下发任务后会在这里显示"
                />
              )}
              {tasks.map((task) => (
                <TaskCard key={task.record_id} task={task} />
              ))}
            </>
          )}
        </QueryView>
      </ScrollView>
      {isBoardOpen && <LeaderboardSheet onClose={() => setBoardOpen(false)} />}
    </Screen>
  )
}

function PointsCard({
  points,
  rank,
  onPress,
}: {
  points: number
  rank: number
  onPress: () => void
}) {
  const place = `分 · 排名 ${rank > 0 ? `第 ${rank} 名` : '—'}`
  return (
    <Press
      label={`我的学习积分 ${points} ${place}，学习达人榜`}
      onPress={onPress}
      className="flex-row items-center gap-2 rounded-2xl bg-brand-deep p-5"
    >
      <View className="flex-1 items-start gap-1">
        <Text className="text-surface">我的学习积分</Text>
        <View className="flex-row flex-wrap items-baseline gap-x-1.5">
          <Text className="text-amount font-bold text-surface">{points}</Text>
          <Text className="text-surface">{place}</Text>
        </View>
      </View>
      <Text className="font-semibold text-surface">学习达人榜</Text>
      <Icon name="chevron-right" tone="surface" size={14} />
    </Press>
  )
}
