import { View } from 'react-native'
import { Button } from '@/core/ui/button'
import { Card } from '@/core/ui/card'
import { Icon } from '@/core/ui/icon/icon'
import { Text } from '@/core/ui/text'
import { palette } from '@/core/ui/theme'
import type { CaregiverStudyDetail, ExamResult } from '../study-types'
import { startNote } from './exam-rules'

type RulesProps = { detail: CaregiverStudyDetail; isStarting: boolean; onStart: () => void }

export function RulesCard({ detail, isStarting, onStart }: RulesProps) {
  const note = startNote(detail)
  const facts = [
    ['及格分数', `${detail.pass_score ?? 80} 分`],
    ['考试时长', `${detail.time_limit_min ?? 30} 分钟`],
    ['已用次数', `${detail.used_retry ?? 0}/${(detail.retry_times ?? 0) + 1} 次`],
  ]
  return (
    <Card className="gap-4">
      <View className="items-center gap-3 pt-2">
        <View className="h-16 w-16 items-center justify-center rounded-2xl bg-brand-soft">
          <Icon name="file-signature" tone="brand" size={28} />
        </View>
        <Text className="text-center text-title font-bold">{detail.title || '结业考试'}</Text>
      </View>
      <View>
        {facts.map(([name, value]) => (
          <View key={name} className="flex-row justify-between border-b border-line py-3">
            <Text className="text-muted">{name}</Text>
            <Text className="font-semibold">{value}</Text>
          </View>
        ))}
      </View>
      <Text className="rounded-xl bg-warning-soft p-3 text-warning">
        {
          '考试规则：考试期间离开 APP 界面将触发警告，累计 2 次将自动交卷；到时自动交卷。交卷后即时出分并展示错题解析，通过后自动发放电子培训合格证。'
        }
      </Text>
      {note ? (
        <Text
          className={`rounded-xl p-3 text-center font-semibold ${
            detail.passed ? 'bg-success-soft text-success' : 'bg-muted-soft text-muted'
          }`}
        >
          {note}
        </Text>
      ) : (
        <Button label="开始考试" busy={isStarting} onPress={onStart} />
      )}
    </Card>
  )
}

export function ScoreCard({ result }: { result: ExamResult }) {
  const { score, passed, pass_score, correct_count, total } = result
  const ink = passed ? 'text-success' : 'text-danger'
  return (
    <View
      className={`items-center gap-1.5 rounded-2xl p-6 ${passed ? 'bg-success-soft' : 'bg-danger-soft'}`}
    >
      <Text className={`text-amount font-bold ${ink}`}>{score}</Text>
      <Text className={`text-lead font-semibold ${ink}`}>
        {`${passed ? '已通过' : '未通过'}（及格线 ${pass_score} 分）`}
      </Text>
      <Text className="text-center">
        {result.never_came
          ? '考试时间已到，未收到您的答卷（可能因断网或退出），按 0 分计'
          : `答对 ${correct_count}/${total} 题`}
      </Text>
      {result.certificate_issued ? (
        <View className="mt-1.5 flex-row items-center gap-2 rounded-full bg-surface px-4 py-2">
          <Icon name="medal" color={palette.medal.gold} />
          <Text className="font-semibold text-warning">已发放电子培训合格证</Text>
        </View>
      ) : null}
      {result.points_awarded ? (
        <Text className="font-semibold text-success">学习积分 +20</Text>
      ) : null}
    </View>
  )
}
