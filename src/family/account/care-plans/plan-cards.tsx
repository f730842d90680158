import { View } from 'react-native'
import { fmtDateTime } from '@/core/format/format'
import { safeArray } from '@/core/format/safe'
import { Card } from '@/core/ui/card'
import { DetailCard } from '@/core/ui/detail-card'
import { SmartImage } from '@/core/ui/smart-image'
import { StatusPill } from '@/core/ui/status-pill'
import { Text } from '@/core/ui/text'
import {
  type CarePlanDetail,
  complianceBadge,
  heldMeanwhile,
  planHours,
  planLevelText,
  planStatusMeta,
} from '@/domain/care-plans/care-plan'
import { PlanProgress } from '@/domain/care-plans/plan-progress'
import { Figure } from './figure'

type Props = { plan: CarePlanDetail }

export function HeadCard({ plan }: Props) {
  const meanwhile = heldMeanwhile(plan)
  const level = plan.elderLevel == null ? '' : ` · ${planLevelText(plan.elderLevel)}`
  return (
    <Card className="gap-3">
      <View>
        <View className="flex-row items-center gap-3">
          <Text role="heading" className="flex-1 text-title font-bold">
            {plan.elderName || '老人档案'}
          </Text>
          <StatusPill status={planStatusMeta(plan.status)} />
        </View>
        <Text className="text-muted">{`${plan.planMonth} 月度计划 · 版本 v${plan.version}${level}`}</Text>
      </View>
      <View className="flex-row justify-between gap-1">
        <Figure value={plan.totalTimes} caption="计划次数/月" />
        <Figure value={planHours(plan.totalHours)} caption="计划时长(小时)" />
        <Figure value={plan.executedTimes} caption="已执行次数" />
        <Figure value={`${plan.progressRate}%`} caption="完成率" />
      </View>
      <PlanProgress rate={plan.progressRate} />
      {meanwhile ? <Text className="text-warning">{meanwhile}</Text> : null}
    </Card>
  )
}

export function ComplianceCard({ plan: { compliance } }: Props) {
  const gaps = safeArray(compliance?.gaps)
  return (
    <DetailCard icon="shield-halved" title="长护险合规校验" badge={complianceBadge(compliance?.ok)}>
      <Text>{compliance?.note || '合规校验结果待生成'}</Text>
      {gaps.length > 0 ? (
        <View className="gap-1 rounded-xl bg-danger-soft p-3">
          {gaps.map((gap) => (
            <Text key={gap} className="text-danger">
              · {gap}
            </Text>
          ))}
        </View>
      ) : null}
      <Text className="text-caption text-muted">示例规则，以当地医保政策为准</Text>
    </DetailCard>
  )
}

export const ReviewCard = ({ plan }: Props) =>
  plan.monthlyReview ? (
    <DetailCard icon="user-nurse" title="护士月度评价">
      <Text>{plan.monthlyReview}</Text>
    </DetailCard>
  ) : null

export function ItemsCard({ plan }: Props) {
  return (
    <DetailCard icon="list" title="服务项目安排">
      {plan.items.map((item) => (
        <View key={item.id} className="border-b border-line pb-2.5">
          <View className="flex-row items-center gap-3">
            <Text className="min-w-0 flex-1 font-semibold">{item.serviceName}</Text>
            <Text>
              每周 {item.freqPerWeek} 次 · 单次 {item.durationMinutes} 分钟
            </Text>
          </View>
          {item.notes ? <Text className="text-caption text-muted">备注：{item.notes}</Text> : null}
        </View>
      ))}
      <Text className="text-muted">制定人：{plan.createdByName || '平台服务团队'}</Text>
      {plan.remark ? <Text className="text-muted">备注：{plan.remark}</Text> : null}
    </DetailCard>
  )
}

export function SignOffsCard({ plan }: Props) {
  const { confirmations } = plan
  return (
    <DetailCard icon="signature" title="签字确认记录">
      {confirmations.length === 0 ? <Text className="text-muted">暂无签字记录</Text> : null}
      {confirmations.map(({ version, confirmedByName, confirmedAt, signatureUrl, signIp }) => (
        <View key={`${version} ${confirmedAt}`} className="gap-2">
          <Dated title={`v${version} · ${confirmedByName || '家属'}`} at={confirmedAt} />
          {signatureUrl ? (
            <SmartImage
              uri={signatureUrl}
              label="手写签名"
              contentFit="contain"
              className="h-15 w-45 rounded-lg border border-line bg-white"
            />
          ) : null}
          {signIp ? <Text className="text-caption text-muted">签字 IP：{signIp}</Text> : null}
        </View>
      ))}
    </DetailCard>
  )
}

export function VersionsCard({ plan }: Props) {
  const { versions } = plan
  return (
    <DetailCard icon="clock-rotate-left" title="版本历史（调整留存）">
      <Text className="font-semibold">
        v{plan.version}
        {versions.length > 0 ? '（当前版本）' : '（当前版本，未经过调整）'}
      </Text>
      {versions.map(({ version, archivedAt, snapshot }) => (
        <View key={version} className="gap-1 rounded-xl bg-page p-3">
          <Dated title={`历史版本 v${version}`} at={archivedAt} />
          <Text numberOfLines={2} className="text-caption text-muted">
            {safeArray(snapshot?.items)
              .map(({ serviceName, freqPerWeek }) => `${serviceName}(每周${freqPerWeek}次)`)
              .join('、') || '旧版项目清单'}
          </Text>
        </View>
      ))}
      <Text className="text-caption text-muted">
        计划调整后需重新签字确认，旧版本与旧签字记录留存备查
      </Text>
    </DetailCard>
  )
}

function Dated({ title, at }: { title: string; at: string }) {
  return (
    <View className="flex-row items-center gap-3">
      <Text className="flex-1 font-semibold">{title}</Text>
      <Text className="text-caption text-muted">{fmtDateTime(at)}</Text>
    </View>
  )
}
