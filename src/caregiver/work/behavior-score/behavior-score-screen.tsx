import { FlatList, View } from 'react-native'
import { failureText } from '@/core/api/api'
import { fmtDateTime } from '@/core/format/format'
import { safeArray } from '@/core/format/safe'
import { QueryView } from '@/core/query/query-view'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { Card } from '@/core/ui/card'
import { Screen } from '@/core/ui/screen'
import { EmptyView } from '@/core/ui/state-views'
import { StatusPill } from '@/core/ui/status-pill'
import { Text } from '@/core/ui/text'
import { PageHeader } from '@/session/page-header'
import { useIsCaregiver } from '../use-is-caregiver'
import {
  type BehaviorScore,
  type BehaviorScoreLog,
  eventName,
  freezeText,
  scoreLevel,
} from './behavior-score'
import { behaviorScore } from './score-requests'

export function CgBehaviorScoreScreen() {
  const isCaregiver = useIsCaregiver()
  const query = useScreenQuery({ ...behaviorScore(), enabled: isCaregiver })
  if (!isCaregiver) return <Screen />

  return (
    <Screen>
      <PageHeader title="我的行为分" />
      <FlatList
        data={safeArray(query.data?.logs)}
        keyExtractor={({ id }) => String(id)}
        renderItem={({ item }) => <LogCard log={item} />}
        contentContainerClassName="gap-3 px-4 pt-1 pb-8"
        ListHeaderComponent={query.data && <Summary score={query.data} />}
        ListEmptyComponent={
          <QueryView query={query} failure={failureText(query.error)}>
            {() => <EmptyView icon="clock-rotate-left" text="暂无变动记录" />}
          </QueryView>
        }
      />
    </Screen>
  )
}

function Summary({ score }: { score: BehaviorScore }) {
  const level = score.current_level ? scoreLevel(score.current_level) : undefined
  const frozen = freezeText(score)
  return (
    <View className="gap-5">
      <Card className="items-center gap-3">
        <View className="items-center pt-2">
          <Text className="text-amount font-bold">{score.behavior_score ?? 100}</Text>
          <Text className="text-muted">当前行为分</Text>
        </View>
        {level ? (
          <View className="items-center gap-2 pb-1">
            <StatusPill status={level} />
            <Text className="text-center">{level.description}</Text>
          </View>
        ) : null}
        {frozen ? (
          <View role="alert" className="self-stretch rounded-xl bg-danger-soft p-3">
            <Text className="text-center font-semibold text-danger">{frozen}</Text>
          </View>
        ) : null}
      </Card>
      <Text role="heading" className="text-lead font-bold">
        分数变动记录
      </Text>
    </View>
  )
}

function LogCard({ log }: { log: BehaviorScoreLog }) {
  const { score_delta: delta } = log
  return (
    <Card className="gap-1">
      <View className="flex-row gap-3">
        <View className="flex-1 gap-0.5">
          <Text className="text-lead font-semibold">{eventName(log.event_type)}</Text>
          <Text className="text-muted">{log.reason || '系统触发'}</Text>
        </View>
        <Text className={`text-title font-bold ${delta < 0 ? 'text-danger' : 'text-brand'}`}>
          {delta > 0 ? `+${delta}` : delta}
        </Text>
      </View>
      <View className="flex-row justify-between">
        <Text className="text-caption text-muted">{fmtDateTime(log.created_at)}</Text>
        <Text className="text-caption text-muted">{`${log.score_before} → ${log.score_after}`}</Text>
      </View>
    </Card>
  )
}
