import { View } from 'react-native'
import { useSafeRouter } from '@/core/router/safe-router'
import { Button } from '@/core/ui/button'
import { Card } from '@/core/ui/card'
import { Icon } from '@/core/ui/icon/icon'
import { StatusPill } from '@/core/ui/status-pill'
import { Text } from '@/core/ui/text'
import type { CaregiverStudyTask } from '../study-types'
import { taskBadge, taskButton, taskSubtitle } from './task-card-rules'

type Props = { task: CaregiverStudyTask }

export function TaskCard({ task }: Props) {
  const router = useSafeRouter()
  const isPaper = task.target_type === 'paper'
  const open = () =>
    router.push(isPaper ? '/caregiver/study-exam' : '/caregiver/study-course', {
      taskId: task.task_id,
    })
  return (
    <Card className="gap-3">
      <View className="flex-row items-center gap-3">
        <View className="h-10 w-10 items-center justify-center rounded-xl bg-brand-soft">
          <Icon name={isPaper ? 'file-signature' : 'book-open'} tone="brand" size={18} />
        </View>
        <Text role="heading" aria-level={2} className="flex-1 text-lead font-semibold">
          {task.title}
        </Text>
        <StatusPill status={taskBadge(task)} />
      </View>
      <Text className="text-caption text-muted">{taskSubtitle(task)}</Text>
      {isPaper ? <PaperFacts task={task} /> : <CourseProgress task={task} />}
      <Button
        label={taskButton(task)}
        kind={isPaper && task.passed ? 'waiting' : 'primary'}
        onPress={open}
      />
    </Card>
  )
}

function PaperFacts({ task: { pass_score, time_limit_min, score, passed } }: Props) {
  return (
    <View className="flex-row flex-wrap gap-x-4 gap-y-1">
      <Text>{`及格线 ${pass_score ?? 80} 分`}</Text>
      <Text>{`限时 ${time_limit_min ?? 30} 分钟`}</Text>
      {typeof score === 'number' && (
        <Text className={`font-semibold ${passed ? 'text-success' : 'text-danger'}`}>
          {`成绩 ${score} 分 · ${passed ? '已通过' : '未通过'}`}
        </Text>
      )}
    </View>
  )
}

function CourseProgress({ task: { progress } }: Props) {
  return (
    <View className="gap-1.5">
      <View className="flex-row justify-between">
        <Text>课程进度</Text>
        <Text className="font-semibold">{`${progress?.done ?? 0}/${progress?.total ?? 0} 章节`}</Text>
      </View>
      <View className="h-2 overflow-hidden rounded-full bg-line">
        <View
          className="h-2 rounded-full bg-brand"
          style={{ width: `${progress?.percent ?? 0}%` }}
        />
      </View>
    </View>
  )
}
